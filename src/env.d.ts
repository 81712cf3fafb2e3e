/** True in a build that talks to the demo company. */
declare const __DEMO__: boolean

/**
 * Merges with Vite's own interface, so that `import.meta.env` knows these names. It is types
 * alone: a variable that isn't set still compiles as a string and is undefined at run time.
 */
interface ImportMetaEnv {
  readonly VITE_DATAURL: string
  readonly VITE_VEDIOURL: string
  readonly VITE_CIPHER_KEY: string
  readonly VITE_SHARE_WEB_HOST: string
  readonly VITE_PUBLIC_SHARE_HOST: string
  readonly VITE_TEMPLATE_HOST: string
  readonly VITE_AI_QUESTION_HOST: string
  readonly VITE_UPDATE_MANIFEST: string
  readonly VITE_MAP_SERVICE: string
  readonly VITE_MAP_TILES: string
  readonly VITE_UPLOAD_DOMAIN: string
  /**
   * Optional, so the compiler makes its readers deal with undefined.
   */
  readonly VITE_REQUEST_TOKEN?: string
  readonly VITE_COMPANY_NAME: string
  readonly VITE_COMPANY_PHONE: string
  readonly VITE_COMPANY_WEBSITE: string
  readonly VITE_COMPANY_RIGHTS: string
  readonly VITE_CALL_SECRET_1: string
  readonly VITE_CALL_SECRET_2: string
}
