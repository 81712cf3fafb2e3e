/*
 * Serves the public web pages that shared cards open, along with the company's micro-site data.
 * The pages find their company by the query value `webappper`, which is "webapp" followed by the
 * company's `dbid`, and then look up the employee by `ygid`. The HTML comes from `webPage`, which
 * inserts title and body as they are, so callers have to escape text from the query first.
 */
import type { Subject } from '../company.ts'
import { ok, operations } from '../operations.ts'
import { drawing } from './uploads.ts'

/** The public pages that share cards lead to, and the query key of the record that each shows. */
const sharePages: Record<string, [title: string, id: string]> = {
  'znbd_zdtpxq.html': ['主打图片', 'jlid'],
  'znbd_fyxq.html': ['房源详情', 'jlid'],
  'znbd_fwbxq.aspx': ['图文详情', 'jlid'],
  'znlist_csxq.aspx': ['出售详情', 'id'],
  'znlist_czxq.aspx': ['出租详情', 'id'],
  'znxq_xcx.html': ['信息详情', 'jlid'],
  'aijlxq_xcx.html': ['AI会话', 'id'],
  'ykxx_bdfx_xcx.html': ['约看信息', 'fxid'],
  'aibjxq.aspx': ['Ai笔记', 'id'],
}

/**
 * Replaces each character by its numeric reference, so "<" becomes "&#60;". One pass handles all
 * four, so the "&" of a new reference is not escaped again.
 */
const escaped = (text: string) => text.replace(/[&<>"]/g, character => `&#${character.charCodeAt(0)};`)

/** A page that tells the app around it that it has loaded, as the maker's own pages do. */
const webPage = (title: string, body: string) => `<!doctype html><html lang="zh-CN"><meta charset="utf-8">
  <meta name="viewport" content="width=device-width"><title>${title}</title>
  <style>body{margin:0;font:16px/1.8 system-ui;color:#23262b}header{padding:48px 24px;background:#0071f6;color:#fff}
  h1{margin:0;font-size:24px}main{padding:8px 24px}</style><header><h1>${title}</h1></header><main>${body}</main>
  <script>parent.postMessage({type:'pageLoaded'},'*')</script>`

export const webPages: Subject = {
  operations: operations({
    /** The micro-site of the signed-in employee's company. */
    GetMywebFvApp: {
      needs: ['lj', 'token'],
      // Only the company's name comes from its data; the other columns are fixed.
      answer: ({ company }) => ok([{ wzmc: '', gsmc: company.gsmc, zyyw: null, qylogo: null }]),
    },
  }),

  routes(app, companies) {
    // These routes are registered before `/share/doruz/:page`, which would otherwise catch the
    // request and answer 404, as the name is not in `sharePages`. Company and employee are part of
    // the drawn path, so each pair has a path of its own.
    for (const host of ['share', 'public-share'])
      app.get(`/${host}/doruz/crmewm.aspx`, c =>
        drawing(c, `/uploads/pics/code-${c.req.query('webappper')}-${c.req.query('ygid')}.png`),
      )

    app.get('/share/doruz/:page', c => {
      // Unknown page names end here with 404, before the query is looked at.
      const page = sharePages[c.req.param('page')]
      if (!page) return c.notFound()
      // `id` is the name of the query key and not its value: for `znlist_csxq.aspx` it is "id",
      // for `znbd_fyxq.html` "jlid". The error text below names the key that this page needs.
      const [title, id] = page
      const record = c.req.query(id)
      // For the company with `dbid` 10858 the query has to say "webapp10858".
      const company = companies.find(one => `webapp${one.dbid}` === c.req.query('webappper'))
      if (!record || !company) return c.text(`This page needs webappper and ${id}`, 400)
      // The employee is optional: without a match the page shows the company alone.
      const employee = company.employees.find(one => one.id === c.req.query('ygid'))
      return c.html(
        webPage(
          title,
          `<p>编号 ${escaped(record)}</p><p>${company.gsmc}${employee ? ` · ${employee.ygxm}` : ''}</p>`,
        ),
      )
    })

    app.get('/public-share/doruz/index.html', c => {
      const company = companies.find(one => `webapp${one.dbid}` === c.req.query('webappper'))
      const employee = company?.employees.find(one => one.id === c.req.query('ygid'))
      // Unlike the record pages, this one is about the employee, so an unknown `ygid` is answered
      // with 400 just like an unknown company.
      if (!company || !employee) return c.text('This page needs webappper and ygid', 400)
      return c.html(webPage(`${employee.ygxm}的微站`, `<p>${company.gsmc}</p><p>买房、租房，随时找我。</p>`))
    })

    app.get('/site', c =>
      c.html(
        webPage('栎岚手机', '<p>客户、跟进、约看和成交，都在一部手机里。</p><p>演示公司的官方网站。</p>'),
      ),
    )
  },
}
