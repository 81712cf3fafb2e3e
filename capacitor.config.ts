import type { CapacitorConfig } from '@capacitor/cli'

const config: CapacitorConfig = {
  appId: process.env.APP_ID ?? 'com.lilan.app',
  appName: '栎岚',
  webDir: 'dist',
  // Else a build for development writes every call with its token to the phone's log.
  loggingBehavior: 'none',
  // Nothing travels unenciphered.
  server: { cleartext: false },
  // The phone itself sends the calls, so the service needs no rules for foreign web pages.
  plugins: { CapacitorHttp: { enabled: true } },
}

export default config
