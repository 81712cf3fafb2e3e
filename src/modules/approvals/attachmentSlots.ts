import { ref } from 'vue'
import { usePicturePicker, useUploads } from '@/designs/media/uploader'
import { usePage } from '@/framework/pages'
import { GetWdsqXqFv } from './applicationDetail'
import { AddWjjlForAndroidFv } from './applicationForm'

/** A place for one attachment of a new application, with what the user says of it. */
export interface AttachmentSlot {
  name: string
  required: boolean
  kind: string
  remark: string
}

/** The attachments of a new application: one picture in each slot. */
export function useAttachmentSlots() {
  const page = usePage()
  const slots = ref<AttachmentSlot[]>([])
  const pickPictures = usePicturePicker({ asTaken: true })
  let asking: AttachmentSlot
  const uploads = useUploads({
    newOwner: true,
    max: Infinity,
    choose: () => pickPictures(1),
    details: () => ({ slot: asking }),
  })
  const { list, remove } = uploads

  const pictureIn = (slot: AttachmentSlot) => list.value.find(one => one.slot === slot)

  return {
    slots,
    pictureIn,
    remove,

    /** A new picture takes the place of the former one. */
    async choose(slot: AttachmentSlot) {
      asking = slot
      await uploads.pick()
      const [before, after] = list.value.filter(one => one.slot === slot)
      if (after) remove(before!)
    },

    /** Why the application isn't complete. */
    fault() {
      const empty = slots.value.find(slot => slot.required && !pictureIn(slot))
      return empty && `请选择${empty.name}`
    },

    /** True when the service has them all. */
    async store(applicationId: string) {
      const complete = await uploads.store(
        ({ file, slot: { name, kind, remark } }) =>
          AddWjjlForAndroidFv(
            file,
            applicationId,
            { strWjlx: kind, strWjmc: name, strWjms: remark },
            percent => page.say(`${name}上传进度${percent}%`),
          ),
        () => GetWdsqXqFv(applicationId),
      )
      const missing = list.value.filter(({ stored }) => !stored).map(({ slot }) => slot.name)
      if (!complete) page.say(`${missing.join('、')}未上传，请再次提交`, 2500)
      return complete
    },
  }
}
