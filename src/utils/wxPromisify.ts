interface Callbacks<Result> {
  success(result: Result): void
  fail(reason: unknown): void
}

/** Makes an operation that reports through callbacks awaitable. */
export const wxPromisify =
  <Options extends object, Result>(operation: (options: Options & Callbacks<Result>) => void) =>
  (options = {} as Options) =>
    new Promise<Result>((success, fail) => operation({ ...options, success, fail }))
