/** A path lies on the app's own host, as all addresses of the demo company do. */
const address = (value: string) => (value.startsWith('/') ? location.origin + value : value)

/**
 * The settings chosen when the app was built; the README says what each one is. Each is named in full: whoever takes
 * `import.meta.env` as a whole puts every VITE_… variable of the machine into the app.
 */
export const settings = {
  dataurl: address(import.meta.env.VITE_DATAURL),
  vediourl: address(import.meta.env.VITE_VEDIOURL),
  cipherKey: import.meta.env.VITE_CIPHER_KEY,
  shareWebHost: address(import.meta.env.VITE_SHARE_WEB_HOST),
  publicShareHost: address(import.meta.env.VITE_PUBLIC_SHARE_HOST),
  templateHost: address(import.meta.env.VITE_TEMPLATE_HOST),
  aiQuestionHost: address(import.meta.env.VITE_AI_QUESTION_HOST),
  updateManifest: address(import.meta.env.VITE_UPDATE_MANIFEST),
  mapService: address(import.meta.env.VITE_MAP_SERVICE),
  mapTiles: address(import.meta.env.VITE_MAP_TILES),
  uploadDomain: import.meta.env.VITE_UPLOAD_DOMAIN,
  companyName: import.meta.env.VITE_COMPANY_NAME,
  companyPhone: import.meta.env.VITE_COMPANY_PHONE,
  companyWebsite: address(import.meta.env.VITE_COMPANY_WEBSITE),
  companyRights: import.meta.env.VITE_COMPANY_RIGHTS,
  callSecrets: [import.meta.env.VITE_CALL_SECRET_1, import.meta.env.VITE_CALL_SECRET_2],
}

/** Apart from the others: no page uses it, so it doesn't get into the app. */
export const requestToken = import.meta.env.VITE_REQUEST_TOKEN ?? ''
