import type { WorkCirclePost } from '@/designs/posts/PostMarkup'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'

/** The latest posts of the work circle's first tab. */
export const getGzqListXxFv = () =>
  serviceCall<WorkCirclePost[]>('getGzqListXxFv', {
    ...loginFields(),
    Gzqlx: 1,
    strGjz: '',
    PageNo: 1,
    PageSize: 3,
  })
