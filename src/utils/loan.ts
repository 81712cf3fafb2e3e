const round = (amount: number) => Number(amount.toFixed(2))

/**
 * A loan repaid in equal monthly instalments; `rate` is the yearly interest in percent.
 * Gives the instalment, the total repaid, the interest in it, and the instalment × 10000.
 */
export function Borrow(principal: number, rate: number, years: number) {
  const months = 12 * years
  const monthly = rate / 1200
  const growth = (1 + monthly) ** months
  const payment = monthly ? (principal * monthly * growth) / (growth - 1) : principal / months
  const total = payment * months
  return [payment, total, total - principal, payment * 10000].map(round)
}

/**
 * A loan repaid in equal parts of the principal, with the interest on what is still owed.
 * Gives the total repaid, the interest in it, and the first instalment × 10000.
 */
export function Floan(principal: number, rate: number, years: number) {
  const months = 12 * years
  const monthly = rate / 1200
  const part = principal / months
  const first = part + principal * monthly
  const last = part * (1 + monthly)
  const total = ((first + last) / 2) * months
  return [total, total - principal, first * 10000].map(round)
}
