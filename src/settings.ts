/** Addresses of the demo company are paths on the app's own host. */
const address = (value: string) => (value.startsWith('/') ? location.origin + value : value)

const env = import.meta.env

/** The settings chosen when the app was built; the README says what each one is. */
export const settings = {
  dataurl: address(env.VITE_DATAURL),
  vediourl: address(env.VITE_VEDIOURL),
  cipherKey: env.VITE_CIPHER_KEY,
  shareWebHost: address(env.VITE_SHARE_WEB_HOST),
  publicShareHost: address(env.VITE_PUBLIC_SHARE_HOST),
  templateHost: address(env.VITE_TEMPLATE_HOST),
  aiQuestionHost: address(env.VITE_AI_QUESTION_HOST),
  updateManifest: address(env.VITE_UPDATE_MANIFEST),
  mapService: address(env.VITE_MAP_SERVICE),
  mapTiles: address(env.VITE_MAP_TILES),
  uploadDomain: env.VITE_UPLOAD_DOMAIN,
  requestToken: env.VITE_REQUEST_TOKEN,
  companyName: env.VITE_COMPANY_NAME,
  companyPhone: env.VITE_COMPANY_PHONE,
  companyWebsite: address(env.VITE_COMPANY_WEBSITE),
  companyRights: env.VITE_COMPANY_RIGHTS,
  callSecrets: [env.VITE_CALL_SECRET_1, env.VITE_CALL_SECRET_2],
}
