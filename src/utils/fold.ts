interface FoldRule {
  /** A text of more characters is long. */
  over?: number
  /** So is one with more line breaks, unless it has no more than 30 characters. */
  lines?: number
}

/** The short form of a long text, or nothing when the text is short enough to be shown whole. */
export function fold(text: string, { over = 64, lines = 3 }: FoldRule = {}) {
  if (text.length > over) return `${text.slice(0, over - 2)}...`
  if (text.length > 30 && text.split('\n').length - 1 > lines) return `${text.slice(0, 28)}...`
}
