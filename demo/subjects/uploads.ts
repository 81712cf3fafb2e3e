import type { Context } from 'hono'
import type { Company, Subject } from '../company.ts'
import { makeFile, makeRecording } from '../files.ts'
import type { UploadedFile } from '../operations.ts'
import { draw } from '../pictures.ts'

/** A file that the company keeps, under the path that replies name. */
interface Upload extends UploadedFile {
  path: string
}

declare module '../company.ts' {
  interface Company {
    uploads: Upload[]
  }
}

/** What every upload to an object says of itself. */
export const uploadFields = [
  'strDbid',
  'lj',
  'strToken',
  'strYgbh',
  'strBmbh',
  'strBdlb',
  'strBdbh',
  'file',
] as const

/** The path of a picture that is drawn from its name, such as `picture('flat-3')`. */
export const picture = (name: string) => `/uploads/pics/${name}.png`

/** The path of the same picture as lists show it. */
export const small = (path: string) => path.replace('/pics/', '/pics/small/')

/** Keeps an uploaded file and returns its path. */
export function keepFile(company: Company, file: UploadedFile): string {
  const folder = file.type.startsWith('image/') ? 'pics' : 'files'
  const extension = /\.\w+$/.exec(file.name)?.[0] ?? ''
  const path = `/uploads/${folder}/${company.newId()}${extension}`
  company.uploads.push({ ...file, path })
  return path
}

/** The folders of the pictures that belong to the app and not to a company. */
const staticFolders = ['fvxcxtp', 'fvxcxtpkh/common', 'vtkmlstp/common', 'vtkmlswzxcxtp/img/common']

const legal = (title: string, text: string) =>
  `<!doctype html><html lang="zh-CN"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
  <title>${title}</title><body style="font:16px/1.8 system-ui;margin:24px"><h1>${title}</h1><p>${text}</p>`

/** Answers with the picture that is drawn for a path. */
export const drawing = (c: Context, path: string) =>
  c.body(draw(path), 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' })

export const uploads: Subject = {
  tables: { uploads: () => [] },

  routes(app, companies) {
    for (const folder of staticFolders)
      app.get(`/${folder}/*`, c => drawing(c, decodeURIComponent(c.req.path)))

    // One tenant's files lie in a folder of another name; lists show a smaller variant of each picture.
    for (const host of ['filehost', 'pictures'])
      app.get(`/${host}/*`, c => {
        const path = decodeURIComponent(c.req.path)
          .slice(host.length + 1)
          .replace('/uploads_dmw/', '/uploads/')
          // Sounds are played from a folder of their own.
          .replace('/uploadfv/', '/uploads/')
          .replace('/pics/small/', '/pics/')
        const kept = companies.flatMap(company => company.uploads).find(one => one.path === path)
        const file = kept ?? makeFile(path)
        const size = String(file?.bytes.length)
        if (file) return c.body(file.bytes, 200, { 'Content-Type': file.type, 'Content-Length': size })
        return path.startsWith('/uploads/pics/') ? drawing(c, path) : c.notFound()
      })

    app.get('/recordings/*', c => c.body(makeRecording(), 200, { 'Content-Type': 'audio/wav' }))

    app.get('/fvcrmapp_fwxy.html', c =>
      c.html(
        legal('服务协议', '栎岚为企业员工提供客户管理服务。请妥善保管您的账号，并在授权范围内使用客户资料。'),
      ),
    )
    app.get('/fvcrmapp_ysxy.html', c =>
      c.html(
        legal('隐私政策', '栎岚仅在您使用相应功能时读取位置、相机和相册，所得资料只用于您所在企业的业务。'),
      ),
    )
  },
}
