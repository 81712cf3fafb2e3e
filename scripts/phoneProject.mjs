// Creates the Android or iOS project, or brings an existing one up to date: node scripts/phoneProject.mjs android
import { spawnSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { loadEnv } from 'vite'
import { drawIcon } from './drawIcon.mjs'

const platform = process.argv[2]

/** What an iPhone shows when the app first asks for something. */
const reasons = {
  NSCameraUsageDescription: '用于拍摄客户资料、签到和头像照片',
  NSPhotoLibraryUsageDescription: '用于从相册选择要上传的图片',
  NSPhotoLibraryAddUsageDescription: '用于把图片保存到相册',
  NSLocationWhenInUseUsageDescription: '用于签到以及查看附近的客户',
  NSContactsUsageDescription: '用于从通讯录选择联系人，添加为客户',
  NSUserTrackingUsageDescription: '用于统计应用的使用情况，以改进服务',
}

const androidPermissions = ['CAMERA', 'ACCESS_COARSE_LOCATION', 'ACCESS_FINE_LOCATION', 'READ_CONTACTS']

function stop(sentence) {
  console.error(sentence)
  process.exit(1)
}

/** Puts lines in front of a mark, those that the file doesn't have yet. */
function complete(file, mark, lines) {
  const text = readFileSync(file, 'utf8')
  const missing = lines.filter(line => !text.includes(line.trim().split('\n')[0]))
  const at = text.lastIndexOf(mark)
  if (at < 0) stop(`${file} has changed: there is no "${mark.trim()}" any more`)
  writeFileSync(file, text.slice(0, at) + missing.map(line => line + '\n').join('') + text.slice(at))
}

if (!loadEnv('production', '.', 'VITE_').VITE_DATAURL?.startsWith('https:'))
  stop(
    'A phone can’t reach the demo company: name your service in .env.production.local first (see the README).',
  )

function run(command) {
  const { status } = spawnSync(command, { stdio: 'inherit', shell: true })
  if (status) process.exit(status)
}
run('npx vite build')
run(`npx cap ${existsSync(platform) ? 'sync' : 'add'} ${platform}`)

if (platform === 'android') {
  complete(
    'android/app/src/main/AndroidManifest.xml',
    '</manifest>',
    androidPermissions.map(name => `    <uses-permission android:name="android.permission.${name}" />`),
  )
  // Android 15 would lay the app under the status bar and the keyboard.
  complete('android/app/src/main/res/values/styles.xml', '        <item name="windowNoTitle">', [
    '        <item name="android:windowOptOutEdgeToEdgeEnforcement">true</item>',
  ])
  // Else the scripts of a web page that the app shows in a frame could have the phone read any other site for them.
  complete(
    'node_modules/@capacitor/android/capacitor/src/main/java/com/getcapacitor/WebViewLocalServer.java',
    '            boolean httpEnabled = ',
    ['            if (!isMainUrl(loadingUrl)) return null;'],
  )
  await drawIcon('android/app/src/main/res')
} else {
  const file = 'ios/App/App/Info.plist'
  complete(
    file,
    '</dict>',
    Object.entries(reasons).map(([key, reason]) => `\t<key>${key}</key>\n\t<string>${reason}</string>`),
  )
  // Else the scripts of a web page that the app shows in a frame could use the phone as the app itself does.
  complete(
    'node_modules/@capacitor/ios/Capacitor/Capacitor/WebViewDelegationHandler.swift',
    '        let body = message.body',
    ['        guard message.frameInfo.isMainFrame else { return }'],
  )
  // The system's own camera and album speak the app's language.
  const text = readFileSync(file, 'utf8')
  writeFileSync(file, text.replace(/(CFBundleDevelopmentRegion<\/key>\s*<string>)en</, '$1zh-Hans<'))
  await drawIcon('ios/App/App/Assets.xcassets')
}
