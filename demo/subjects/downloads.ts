import type { Subject } from '../company.ts'

/** What the maker's site says about the newest version of the app. */
interface NewestVersion {
  versionNumer: number | string
  versionName: string
  updateSize?: string
  updateTip?: string
  isForceUpdate?: boolean
  description?: string | string[]
  downloadUrl?: string
}

declare module '../company.ts' {
  interface Company {
    /** No newer than the running app, so that nothing is offered; a test raises `versionNumer`. The first company's counts. */
    newestVersion: NewestVersion
  }
}

/** An archive with nothing in it but a long comment: enough to watch a download. */
function makePackage() {
  const bytes = new Uint8Array(60_000)
  bytes.set([0x50, 0x4b, 5, 6])
  new DataView(bytes.buffer).setUint16(20, bytes.length - 22, true)
  return bytes
}

export const downloads: Subject = {
  tables: {
    newestVersion: () => ({
      versionNumer: 100,
      versionName: '1.1.0',
      updateSize: '18.6MB',
      description: '客户列表打开更快\n\n跟进可以一次添加多张图片',
    }),
  },

  routes(app, [company]) {
    app.get('/download/update.json', c =>
      c.json({ downloadUrl: `${new URL(c.req.url).origin}/download/lilan.apk`, ...company!.newestVersion }),
    )
    app.get('/download/lilan.apk', c => {
      const bytes = makePackage()
      return c.body(bytes, 200, {
        'Content-Type': 'application/vnd.android.package-archive',
        'Content-Length': String(bytes.length),
      })
    })
  },
}
