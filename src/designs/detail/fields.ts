/** A configured field ready to be shown: two of the short ones share a line, the long ones have a block each. */
export interface ShownField {
  label: string
  value: string
  size: 'half' | 'line' | 'block'
}

/** Fields for texts of several lines. */
export const isLongText = ({ txfs, kdl }: { txfs?: unknown; kdl?: unknown }) =>
  ['大文本', '富文本'].includes(String(txfs)) || ['width_textarea', 'width_textarea_x'].includes(String(kdl))
