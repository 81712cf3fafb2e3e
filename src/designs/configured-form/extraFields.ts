import type { Reply } from '@/service/call'
import { useConfigurableForm } from './configurableForm'
import type { FieldSettings } from './fieldSettings'
import { basicKinds } from './inputKinds'

/** The fields that a company has added to follow-ups and visits. They start empty; what is filled in is sent. */
export const useExtraFields = (settings: () => Promise<Reply<FieldSettings[]>>) =>
  useConfigurableForm({
    strYmlx: 'znjlgjadd',
    settings: [settings],
    kinds: basicKinds,
    bmyglx: '3',
    chunks: 6,
    defaults: false,
    required: false,
  })
