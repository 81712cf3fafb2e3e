import { usePage } from '@/framework/pages'
import { log } from '@/utils/log'

/** Files that colleagues attached: a tap downloads one and opens it in the phone's viewer, unless the page is left first. */
export function useFiles() {
  const page = usePage()
  const underWay = new Set<string>()
  return {
    async open(address: string) {
      if (underWay.has(address)) return page.say('正在下载...')
      underWay.add(address)
      const slow = setTimeout(() => page.say('正在下载...'), 500)
      try {
        // The home page shows files too, and is there sooner without this.
        const { downloadAndOpen, isPackage } = await import('@/phone/files')
        if (isPackage(address)) return page.say('不能打开安装包')
        await downloadAndOpen(address, page.leaving)
      } catch (error) {
        if (page.leaving.aborted) return
        log('warn', 'A file could not be downloaded', error)
        page.say('下载失败,请重试!', 1000)
      } finally {
        clearTimeout(slow)
        underWay.delete(address)
      }
    },
  }
}
