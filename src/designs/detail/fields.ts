/** A configured field ready to be shown: two of the short ones share a line, the long ones have a block each. */
export interface ShownField {
  label: string
  value: string
  size: 'half' | 'line' | 'block'
}

/** Fields for texts of several lines. */
export const isLongText = ({ txfs, kdl }: { txfs?: unknown; kdl?: unknown }) =>
  ['大文本', '富文本'].includes(String(txfs)) || ['width_textarea', 'width_textarea_x'].includes(String(kdl))

/** How much room a field takes: that depends on its kind, and on how long its label and its text are together. */
export function sizeOf(field: { txfs?: unknown; kdl?: unknown }, label: string, text: string) {
  if (isLongText(field)) return 'block'
  const wide = ['width_input_k', 'width_select_k', 'width_check_k'].includes(String(field.kdl))
  return wide || label.length + text.length > 10 ? 'line' : 'half'
}
