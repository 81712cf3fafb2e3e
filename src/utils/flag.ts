/** Yes or no in a reply. Yes comes as 1, true, "True" or, where a place or a number tells it, as anything above 0. */
export type Flag = string | boolean | undefined

export const isOn = (flag: Flag) => Number(flag) > 0 || String(flag).toLowerCase() === 'true'
