/*
 * Turns the path of a picture into SVG text, using nothing but the path and the tables here, so
 * that the same path gives the same picture each time. `draw` splits the path into its last folder
 * and a bare name, then runs through an ordered list of tests; the first that fits chooses the
 * drawing, and a grey image icon is what remains for names that fit none. The drawings are strings
 * put together from a few small helpers for the frame, rectangles, centred text and icons. A
 * number in the name, or a hash of its letters, chooses among colours and variants. The only state
 * is the icon set, which is loaded when the first icon is drawn and kept from then on.
 */
import { createRequire } from 'node:module'

/*
 * Every picture of the demo company is drawn from its name, so that no picture files are needed.
 * `portrait-王敏`, `flat-3`, `building-2`, `plan-1`, `banner-1` and the like are there for the seeds.
 */

const blue = '#1f7cf6'
const grey = '#98a2b3'
const red = '#f04438'
const green = '#17b26a'
const amber = '#f79009'
const violet = '#7a5af8'
const teal = '#0e9384'
/**
 * Chosen by index, from a hash or from a position in `modules`, so reordering or resizing this
 * list recolours tiles, portraits and posters. Red and grey are not among them.
 */
const colours = [blue, teal, amber, violet, '#0ba5ec', '#ef6820', green, '#4e5ba6']

/** Icons of the static pictures: colour, then the icon's name with the files that show it. */
const icons: [string, Record<string, string>][] = [
  [
    blue,
    {
      house: 'bottom11',
      'arrow-right': 'bigbluejiantou',
      'circle-plus': 'blue_add_icon2',
      'circle-check': 'blueyuan yuanselected',
      'square-check': 'fkselected',
      check: 'list_cross_selected',
      'bell-ring': 'mytx',
      mail: 'myyj ab_email_icon',
      'calendar-days': 'myrc signin_date_selected',
      'mail-open': 'read',
      'map-pin': 'me_signin_icon sign_location_blue2_icon',
      'phone-call': 'btph',
      'user-pen': 'my_xg',
      'lock-keyhole': 'my_xgmm',
      trash: 'blue_delete_icon',
      bot: 'wl_doubaoBig',
      phone: 'ab_dialing_icon txldh house_dialing_icon ph_icon',
      building: 'txlpic',
      send: 'fsxx',
      'file-text': 'word_ico',
      'square-play': 'icon_video_small',
      'thumbs-up': 'gzq_cklike gzq_qxlike',
      'copy-check': 'fznr',
      'clipboard-pen': 'rwcl',
      'clipboard-check': 'rwcl1',
    },
  ],
  [
    grey,
    {
      users: 'bottom2',
      aperture: 'bottom3 bottom3sport moments pyq',
      'message-circle': 'bottom4s bottom4sred red_weiliao',
      user: 'bottom5',
      'circle-user-round': 'ex_empty_emp ex_empty_fx headimg indextx indextx2 Nulltx graypeoplebig khxqtx',
      'chevron-right': 'rightjiantou',
      'chevron-down': 'signin_downarrow_icon',
      eye: 'icon_eye ck_h gzq_ckyw',
      circle: 'houseCheck yuan',
      square: 'fk',
      x: 'gbbtn1',
      inbox: 'EmptyData empty_data_icon',
      clock: 'wsj',
      'square-pen': 'bh_h',
      file: 'nowjlj',
      image: 'list_no_img listnopic nofypic nofysp xqmrtp icon_gzq_pic',
      'file-text': 'txt_ico',
      eraser: 'my_qchc',
      smile: 'emotion icon_gzq_bq',
      'at-sign': 'icon_gzq_xyg',
      keyboard: 'keyboard',
      'message-square-text': 'gzq_pl dp_h',
      forward: 'gzq_zf',
      star: 'gzq_wsc',
      'thumbs-up': 'gzq_like2',
      'message-circle-more': 'gzq_sx',
      trash: 'gzq_sc weiliao_del',
      monitor: 'computer_icon',
      smartphone: 'mobile_icon',
      refrigerator: 'pt_bingxiang',
      coffee: 'pt_chaji',
      'bed-double': 'pt_chuang',
      fan: 'pt_dianfengshan',
      tv: 'pt_dianshi',
      'air-vent': 'pt_kongtiao',
      wifi: 'pt_kuandai',
      heater: 'pt_reshuiqi',
      sofa: 'pt_shafa',
      'lamp-desk': 'pt_shuzhuo',
      'washing-machine': 'pt_xiyiji',
      shirt: 'pt_yigui',
      wind: 'pt_youyanji',
      flame: 'pt_zaoju',
      'undo-2': 'qxsh qxshxx',
      'search-x': 'zwjlk',
      // What lies around a place.
      'train-front': 'd-1',
      bus: 'd-2',
      'graduation-cap': 'd-3',
      hospital: 'd-4',
      'shopping-cart': 'd-5',
      clapperboard: 'd-6',
      store: 'd-7',
    },
  ],
  [
    red,
    {
      'circle-minus': 'red_delete_icon',
      mail: 'noread',
      'file-text': 'pdf_ico',
      'circle-x': 'error bhred',
      'map-pin': 'sign_location_red_icon',
      'circle-check': 'yuanred',
      'square-check': 'fangred',
      pin: 'zhiding',
      clock: 'ysj',
      'arrow-up': 'a_red_new',
      'circle-check-big': 'clyellow',
    },
  ],
  [
    green,
    {
      sheet: 'excel_ico',
      'circle-check': 'qdcg2 yclgreen yclgreen2',
      'circle-check-big': 'clbtn',
      'message-circle': 'wechat',
      'arrow-down': 'a_green_new',
      stamp: 'dsh shxx',
    },
  ],
  [
    amber,
    {
      'file-archive': 'rar_ico',
      hourglass: 'ygq',
      'square-pen': 'yellowedit yellowedit2 bfbj',
      star: 'gzq_ysc',
      pin: 'yellowzd icon_zhiding',
      'pin-off': 'icon_zhiding1',
    },
  ],
  // The pages of customers and records: their bars and menus, then marks that are set and marks that are not.
  [
    blue,
    {
      'phone-forwarded': 'house_out_dialing',
      'notebook-pen': 'znjl4 house_addreminder',
      bell: 'znjl7',
      'phone-call': 'znjl15',
      'list-checks': 'znjl9',
      'layout-grid': 'znjl6',
      paperclip: 'znjl1',
      aperture: 'znjl2 ymfx',
      image: 'znjl16',
      'share-2': 'fxwx',
      layers: 'fyhbtp',
      sparkles: 'aibj',
      combine: 'znpp',
      'calendar-days': 'znjl3',
      'file-text': 'znjl5',
      zap: 'znjl8',
      'credit-card': 'znjl10',
      wallet: 'znjl11',
      'calendar-heart': 'znjl12',
      'key-round': 'znjl13',
      users: 'znjl14',
      'grid-2x2': 'znjl17',
      video: 'znjl18',
      activity: 'znjl19',
      'file-pen': 'znjl20',
      workflow: 'znjl21',
      'user-pen': 'house_updateinfo_icon',
      'refresh-cw': 'house_updatestate_icon',
      'bell-plus': 'house_record_icon',
      'square-pen': 'blueedit',
      'message-circle-more': 'xq_weiliao',
      'circle-play': 'jxvrjf',
      'circle-pause': 'ztvrjf',
      'chevron-down': 'shou',
      'chevron-up': 'zhan',
    },
  ],
  ['#23262b', { 'circle-ellipsis': 'blackyuan' }],
  // Lies on the blue card of the home page.
  ['#fff', { 'calendar-days': 'xl' }],
  // Lie on pictures.
  ['#fff', { 'circle-play': 'videologo', 'circle-pause': 'videologoBf' }],
  [amber, { lock: 'icon_sd', 'thumbs-up': 'icon_tj_new', pin: 'icon_zd_new', star: 'icon_sc_new' }],
  [
    grey,
    { 'lock-open': 'icon_qxsd', 'thumbs-up': 'icon_qxtj_new', pin: 'icon_qxzd_new', star: 'icon_qxsc_new' },
  ],
]

/**
 * The keys are the words that the pattern for `yuan_small` names in `draw` lets through; a new
 * colour has to be added in both places.
 */
const dots: Record<string, string> = { green, red, yellow: amber, huangse: amber, huise: grey }

/** Icons of the menu tiles by module. */
const modules: Record<string, string> = {
  客户: 'users',
  跟进: 'notebook-pen',
  提醒: 'bell',
  通话: 'phone',
  跟进任务: 'list-checks',
  新闻: 'megaphone',
  邮箱: 'mail',
  日程计划: 'calendar-days',
  上下班时间: 'clock',
  排班管理: 'calendar-clock',
  外出: 'footprints',
  考勤: 'fingerprint-pattern',
  请假: 'tree-palm',
  知识库: 'book-open',
  工作圈: 'aperture',
  工作总结: 'clipboard-pen',
  通讯录: 'contact',
  签到: 'map-pin',
  成交: 'handshake',
  收款: 'wallet',
  付款: 'credit-card',
  我的申请: 'file-pen',
  智能任务: 'zap',
  约看: 'calendar-heart',
  带看: 'key-round',
  面访: 'message-circle',
  我的量化: 'target',
  流程: 'workflow',
  使用统计: 'chart-column',
  企业名录: 'building-complex',
  营销海报: 'image',
  附近成交: 'map',
  附近老板: 'store',
  我的名片: 'id-card',
  考试题库: 'library',
  考试试卷: 'file-question-mark',
  考试记录: 'trophy',
  需求留言: 'message-square-text',
  我的微站: 'globe',
  Ai笔记: 'sparkles',
  more_menu: 'layout-grid',
  system_menu: 'settings',
  wdmp_menu: 'id-card',
  wdwz_menu: 'globe',
  xqly_menu2: 'message-square-text',
}

/**
 * Entries are separated by single spaces, and each is a name with its sign directly behind it, so
 * neither may contain a space. The space that ends the first line matters too: without it 弱 and 色
 * would run together into one entry, and 色 would no longer be found.
 */
const emoji =
  '微笑🙂 呲牙😁 偷笑🤭 发呆😳 抠鼻🤥 流泪😢 擦汗😅 亲亲😘 坏笑😏 疑问❓ 握手🤝 抱拳🙏 拳头👊 勾引👆 OK👌 NO🙅 胜利✌️ 差劲👎 强👍 弱👎 ' +
  '色😍 害羞☺️ 委屈🥺 可怜🥹 再见👋 晕😵 奋斗💪 鄙视😒 睡😴 衰😞 爱心❤️ 心碎💔 蛋糕🎂 药💊 菜刀🔪 咖啡☕ 示爱💋 炸弹💣 便便💩 啤酒🍺'

/**
 * The view box equals the size, so one unit in `content` is one pixel of the picture at its
 * natural size.
 */
const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`

/**
 * `more` is put into the tag as it is, for further attributes. A fill of `url(#g)` works only
 * where the same SVG defines the gradient `g`.
 */
const rect = (x: number, y: number, width: number, height: number, fill: string, more = '') =>
  `<rect x="${x}" y="${y}" width="${width}" height="${height}" fill="${fill}" ${more}/>`

/**
 * `x` and `y` are the middle of the text, not the start of its baseline. The text may come from a
 * path, so `<` and `&` are dropped: either would begin markup and make the SVG malformed. `fill`
 * and `more` are not filtered and should come from the code alone.
 */
const words = (x: number, y: number, size: number, text: string, fill = '#fff', more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}" text-anchor="middle" dominant-baseline="central"
    font-family="system-ui,'PingFang SC','Noto Sans CJK SC',sans-serif" ${more}>${text.replace(/[<&]/g, '')}</text>`

/**
 * The inner markup of the icons by name; undefined until `icon` is first called.
 */
let drawings: Record<string, { body: string }> | undefined

/** An icon at a place, as wide as high. */
function icon(name: string, colour: string, x: number, y: number, size: number): string {
  // An ES module has no `require` of its own, so one is made here to read the JSON synchronously,
  // which lets `draw` stay a plain function. `??=` makes this happen once.
  drawings ??= createRequire(import.meta.url)('@iconify-json/lucide/icons.json').icons
  // Lucide icons are drawn on a grid of 24 units, so a size of 48 gives a scale of 2. Their
  // strokes use `currentColor`, which `color` on the group sets. The name must exist in the set,
  // otherwise reading `body` throws; that is why names come from the tables here and not from a
  // path.
  return `<g color="${colour}" transform="translate(${x} ${y}) scale(${size / 24})">${drawings![name]!.body}</g>`
}

/** The same number for the same name. */
const numberOf = (name: string) =>
  [...name].reduce((sum, letter) => (sum * 33 + letter.codePointAt(0)!) % 99991, 7)
/**
 * For "3", whose code is 51, the hash is 7 * 33 + 51 = 282, and 282 % 8 = 2 gives amber. The
 * remainder taken at each letter keeps the sum small however long the name is.
 */
const colourOf = (name: string) => colours[numberOf(name) % colours.length]!

/**
 * A listed module takes its colour from its position in `modules`, so neighbours in that table
 * differ: 客户 at 0 is blue, 跟进 at 1 is teal. Inserting a module in the middle shifts the colours of
 * those after it. Other names take their colour from the hash.
 */
function tile(name: string): string {
  const glyph = modules[name]
  const colour = glyph ? colours[Object.keys(modules).indexOf(name) % colours.length]! : colourOf(name)
  // The icon of 48 sits 24 from each edge of the 96 wide tile. Without an icon the first letter of
  // the name stands there, except for `form`, whose tile stays blank.
  const content = glyph ? icon(glyph, '#fff', 24, 24, 48) : words(48, 49, 44, name === 'form' ? '' : name[0]!)
  return svg(
    96,
    96,
    `<defs><linearGradient id="g" x2="0" y2="1"><stop stop-color="#fff" stop-opacity=".28"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient></defs>
    ${rect(0, 0, 96, 96, colour, 'rx="26"')}${rect(0, 0, 96, 96, 'url(#g)', 'rx="26"')}${content}`,
  )
}

/**
 * Only the first letter is shown, but the colour comes from the whole name, so people who share a
 * surname can still look different. An empty name leaves the plain ground.
 */
function portrait(name: string): string {
  return svg(
    160,
    160,
    `${rect(0, 0, 160, 160, colourOf(name))}${words(80, 82, 76, name[0] ?? '', '#fff', 'font-weight="500"')}`,
  )
}

/** Somebody from the waist up, as on a photo for a card. */
const figure = (name: string) =>
  svg(
    750,
    760,
    `${rect(0, 0, 750, 760, '#d7e3f4')}<path d="M120 760q20-290 255-290t255 290z" fill="#26344d"/>
    <path d="M315 470h120l-60 170z" fill="#fff"/><path d="m375 500-18 30 18 110 18-110z" fill="${colourOf(name)}"/>
    <path d="M330 380h90v110q-45 40-90 0z" fill="#e8b690"/><ellipse cx="375" cy="290" rx="100" ry="125" fill="#f1c7a3"/>
    <path d="M268 300q-20-170 107-170t107 170q-20-90-107-95t-107 95z" fill="#2b2118"/>`,
  )

/** A room of a flat: a window, a sofa or a bed, a lamp. */
function room(number: number): string {
  // Wall, floor and cloth. Number 3 takes the fourth set, number 4 the first again.
  const [wall, floor, cloth] = [
    ['#f3ead9', '#c99f6e', '#5b8def'],
    ['#e6eef2', '#b98d62', '#e2a04a'],
    ['#ece7f2', '#a9825c', '#6fae8d'],
    ['#f4e3dc', '#c4a07a', '#8a78c9'],
  ][number % 4]!
  // Odd numbers get a bed, with a higher back and a white cover; even ones get a sofa with a faint
  // shadow instead. As four sets of colours are an even count, each set keeps its piece of
  // furniture, and there are four different rooms in all: 1 and 5 look the same.
  const bed = number % 2
  return svg(
    800,
    600,
    `${rect(0, 0, 800, 600, wall!)}${rect(0, 430, 800, 170, floor!)}${rect(0, 422, 800, 10, '#fff')}
    ${rect(90, 70, 300, 240, '#fff')}${rect(102, 82, 276, 216, '#a9d6f5')}
    <circle cx="320" cy="130" r="24" fill="#fff2b3"/><path d="M102 298V240l60-50 60 60 70-70 86 80v38z" fill="#8cc19a"/>
    ${rect(236, 82, 8, 216, '#fff')}${rect(60, 56, 48, 290, cloth!, 'opacity=".55"')}${rect(372, 56, 48, 290, cloth!, 'opacity=".55"')}
    ${rect(520, 110, 170, 120, '#fff')}${rect(532, 122, 146, 96, cloth!, 'opacity=".35"')}
    ${rect(430, bed ? 300 : 330, 320, 110, cloth!, 'rx="24"')}${rect(410, 385, 360, 90, cloth!, 'rx="20"')}
    ${rect(410, 430, 360, 50, bed ? '#fff' : '#000', `rx="16" opacity="${bed ? 0.8 : 0.12}"`)}
    ${rect(450, 360, 90, 50, '#fff', 'rx="12" opacity=".85"')}
    <path d="M230 470h120l-18-90h-84z" fill="#fff" opacity=".5"/>${rect(284, 380, 12, 130, '#7a6a58')}
    <ellipse cx="400" cy="540" rx="260" ry="34" fill="#fff" opacity=".35"/>`,
  )
}

/** Blocks of flats under a sky. */
function street(width: number, height: number, number: number): string {
  // The number chooses the sky here and the heights of the blocks below, so streets repeat their
  // sky after four numbers but not their outline.
  const sky = ['#cfe8ff', '#ffe3c9', '#d9e4ff', '#d5f2e6'][number % 4]!
  const blocks = Array.from({ length: 9 }, (_, i) => {
    // Between 35 and 79 hundredths of the height. For the first block of number 2 it is 106 % 45 =
    // 16, so 0.51 of the height: 306 of 600.
    const tall = height * (0.35 + ((i * 37 + number * 53) % 45) / 100)
    // At a width of 800 the blocks start at -50, 50, 150 and so on and are about 89 wide, which
    // leaves narrow gaps; the first and the last are cut by the edges.
    const [x, wide] = [(i * width) / 8 - width / 16, width / 9]
    // One thick dashed line down the middle of the block makes all its windows: each dash is a
    // storey, each gap the wall between two. It starts 12 below the roof.
    const windows = `<path d="M${x + wide / 2} ${height - tall + 12}V${height}" stroke="#fff" stroke-width="${wide * 0.6}"
      stroke-dasharray="${height / 40} ${height / 28}" opacity=".55"/>`
    return rect(x, height - tall, wide, tall, ['#6c9bd2', '#86b0dd', '#5a86bd'][i % 3]!, 'rx="4"') + windows
  })
  // The centres lie on the lower edge, so only the upper halves show, as a hedge that hides the
  // feet of the blocks. Fourteen trees over thirteen steps put the first and the last right on the
  // side edges.
  const trees = Array.from(
    { length: 14 },
    (_, i) =>
      `<circle cx="${(i * width) / 13}" cy="${height}" r="${height / 11 + (i % 3) * 4}" fill="#5fa97a"/>`,
  )
  return svg(
    width,
    height,
    `${rect(0, 0, width, height, sky)}<circle cx="${width * 0.82}" cy="${height * 0.2}" r="${height / 11}" fill="#fff6cf"/>
    ${blocks.join('')}${trees.join('')}`,
  )
}

/**
 * The same plan whatever number the name has. The gaps in the inner walls, at 210 to 260 and at
 * 440 to 500, are doorways.
 */
const plan = () =>
  svg(
    800,
    600,
    `${rect(0, 0, 800, 600, '#fff')}<path d="M100 80h600v440H100zM100 300h250M350 80v130M350 260v260M350 300h90M500 300h200M520 80v220"
      fill="none" stroke="#344054" stroke-width="12"/>
    ${words(225, 190, 30, '主卧', '#475467')}${words(435, 190, 30, '次卧', '#475467')}${words(610, 190, 30, '书房', '#475467')}
    ${words(225, 410, 30, '厨房', '#475467')}${words(525, 410, 34, '客厅', '#475467')}`,
  )

/** A pattern that looks like a QR code and leads nowhere. */
function code(name: string): string {
  // 25 by 25 cells of 10 units with a margin of 25, which fills 300. Adding a number of its own to
  // the name gives each cell its own hash, and four of nine remainders make it dark. This `dots`
  // hides the table of the same name inside the function.
  const dots = Array.from({ length: 625 }, (_, i) =>
    numberOf(`${name}${i * 7919}`) % 9 < 4
      ? rect((i % 25) * 10 + 25, Math.floor(i / 25) * 10 + 25, 10, 10, '#101828')
      : '',
  )
  // Seven cells wide, like the finder squares of a real code. They have to be drawn after the
  // dots, which they paint over; 205 + 70 = 275 ends flush with the field.
  const corner = (x: number, y: number) =>
    rect(x, y, 70, 70, '#101828') +
    rect(x + 10, y + 10, 50, 50, '#fff') +
    rect(x + 20, y + 20, 30, 30, '#101828')
  return svg(
    300,
    300,
    rect(0, 0, 300, 300, '#fff') + dots.join('') + corner(25, 25) + corner(205, 25) + corner(25, 205),
  )
}

/**
 * `poster` is a constant declared further down. That works because the call happens only when a
 * logo is drawn, after the module has been evaluated.
 */
const logo = () =>
  poster(
    750,
    320,
    icon('trees', '#fff', 215, 92, 96) +
      words(430, 140, 84, '栎岚', '#fff', 'font-weight="600" letter-spacing="10"'),
  )

/** Words on a blue ground with hills of mist. */
const poster = (width: number, height: number, content: string) =>
  svg(
    width,
    height,
    `<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="#2a8bff"/><stop offset="1" stop-color="#0f5fd8"/></linearGradient></defs>
    ${rect(0, 0, width, height, 'url(#g)')}
    <g transform="scale(${width / 750} ${height / 320})" fill="#fff"><path d="M0 250Q140 190 280 240T560 230T750 210V320H0z" opacity=".14"/>
    <path d="M0 285Q160 235 330 275T750 255V320H0z" opacity=".2"/></g>${content}`,
  )

const slogans = ['用心找好家', '新房团购周', '安心交易每一单']

/**
 * Numbers count from 1, so 1 gives (1 + 2) % 3 = 0, the first slogan, and 4 gives it again. Adding
 * 2 instead of taking away 1 keeps the index from going below zero for number 0.
 */
const banner = (number: number) =>
  poster(
    708,
    177,
    icon('building-complex', '#ffffff66', 540, 24, 130) +
      words(270, 88, 44, slogans[(number + 2) % 3]!, '#fff', 'font-weight="600" letter-spacing="4"'),
  )

function drawUpload(name: string): string {
  // Splits at the first dash only, because the group in the pattern keeps all that follows:
  // `portrait-王敏` gives `portrait` and 王敏, and later dashes stay in the rest. Without a dash the
  // rest is empty.
  const [kind, rest = ''] = name.split(/-(.*)/)
  // `flat-3` gives 3. A rest that is no number, or is 0 or empty, falls through to its hash, so
  // that the variants still get a number to choose by; for an empty rest that is 7.
  const number = Number(rest) || numberOf(rest)
  if (kind === 'portrait') return portrait(rest)
  if (kind === 'flat') return room(number)
  if (kind === 'plan') return plan()
  if (kind === 'code') return code(rest)
  if (kind === 'banner') return banner(number)
  if (kind === 'emblem')
    return svg(300, 300, rect(0, 0, 300, 300, '#fff', 'rx="60"') + icon('trees', green, 50, 50, 200))
  if (kind === 'figure') return figure(rest)
  if (kind === 'certificate') return poster(800, 560, words(400, 240, 64, '房地产经纪人证'))
  // Takes `building-2` and the like, as well as kinds that have no drawing of their own.
  return street(800, 600, number)
}

/** A poster as high as a phone's screen: its words in the middle, and room for a name and a code at the foot. */
function largePoster(name: string): string {
  // Expects a text, a dash and a number.
  const [text = '', number] = name.split('-')
  // The number moves the colour on from the one that the text gives, so posters with the same text
  // and successive numbers differ.
  const colour = colours[(numberOf(text) + Number(number)) % colours.length]!
  // The street is a whole SVG of its own; giving its outer tag a `y` places it inside the poster,
  // from 640 to 1160. Only the first `<svg` is replaced, which is that tag.
  const city = street(750, 520, Number(number)).replace('<svg', '<svg y="640"')
  // Order matters: the strip at the foot comes last, covers the lowest 10 units of the street and
  // leaves a plain ground. More than four letters need the smaller size to fit the width.
  return svg(
    750,
    1334,
    `${rect(0, 0, 750, 1334, colour)}<circle cx="375" cy="400" r="270" fill="#fff" opacity=".14"/>${city}
    ${words(375, 380, text.length > 4 ? 84 : 120, text, '#fff', 'font-weight="600"')}
    ${words(375, 500, 32, '用心找好家')}${rect(0, 1150, 750, 184, colour)}`,
  )
}

/** The grounds of the eight card templates: their colour, and a band above and below with its height. */
const cardGrounds: [ground: string, above: number, below: number, band: string][] = [
  ['#f8fafc', 440, 0, '#175cd3'],
  ['#fdf3dc', 90, 40, '#e0a83e'],
  ['#eaf2ff', 280, 90, '#2e5bff'],
  ['#fbf1e6', 40, 290, '#7b2504'],
  ['#fbf1e6', 460, 290, '#7b2504'],
  ['#0e7069', 0, 40, '#0b544f'],
  ['#1d2939', 0, 40, '#e0a83e'],
  ['#3b2a6b', 0, 40, '#b69df8'],
]

/** The ground of a card template, or a sample of the whole. */
function cardTemplate(name: string): string {
  const [kind, number] = name.split('-')
  // Templates count from 1: number 3 has a band of 280 above and one of 90 below, which starts at
  // 1334 - 90 = 1244. A number beyond the table gets the first ground.
  const [ground, above, below, band] = cardGrounds[Number(number) - 1] ?? cardGrounds[0]!
  // Grey bars in place of the texts, and the template's number; it is put in only when the name
  // begins with `sample`.
  const sample = `${rect(175, 480, 400, 60, '#98a2b3', 'rx="30"')}${rect(225, 590, 300, 36, '#98a2b3', 'rx="18"')}
    ${rect(125, 700, 500, 28, '#98a2b3', 'rx="14"')}${rect(125, 760, 500, 28, '#98a2b3', 'rx="14"')}
    ${words(375, 250, 150, number!, '#98a2b3')}`
  return svg(
    750,
    1334,
    `${rect(0, 0, 750, 1334, ground)}${rect(0, 0, 750, above, band)}${rect(0, 1334 - below, 750, below, band)}
    ${kind === 'sample' ? sample : ''}`,
  )
}

/** The ground of the good news about a deal: the texts come on its golden part. */
const goodNews = () =>
  svg(
    356,
    776,
    `${rect(0, 0, 356, 776, '#b42318')}<circle cx="178" cy="140" r="200" fill="#fff" opacity=".08"/>
    ${words(178, 140, 88, '喜报', '#fedf89', 'font-weight="700" letter-spacing="8"')}
    ${rect(24, 240, 308, 340, '#f5b544', 'rx="16"')}${icon('handshake', '#fedf89', 130, 620, 96)}`,
  )

/** Draws the picture of a path, as SVG. */
export function draw(path: string): string {
  // `/a/hb/x-2.png` gives the folder `hb` and the name `x-2`. The name matches as little as it
  // can, so that the ending is left to the optional group; only the last ending is cut off. A path
  // without a slash leaves both empty.
  const [, folder = '', name = ''] = /([^/]*)\/([^/]*?)(?:\.\w+)?$/.exec(path) ?? []
  // Has to come first, since it looks at the start of the whole path: an upload is drawn by its
  // kind, whatever its last folder is called.
  if (path.startsWith('/uploads')) return drawUpload(name)
  if (folder === 'codes') return code(name)
  if (folder === 'hb') return largePoster(name)
  if (folder === 'mpmb') return cardTemplate(name)
  if (name === 'nompbj') return poster(750, 1334, '')
  // Names from the menu are recognised in other folders too, apart from those already handled
  // above. In this folder, names that are not listed get a tile with their first letter.
  if (folder === 'appxtmktp' || modules[name]) return tile(name)
  if (folder === 'emoji') {
    // Finds the entry that starts with the name and cuts the name off, so 强 leaves 👍. Names
    // without an entry get ❔.
    const sign = emoji
      .split(' ')
      .find(one => one.startsWith(name))
      ?.slice(name.length)
    return svg(48, 48, words(24, 26, 38, sign ?? '❔', '#344054'))
  }
  if (folder.startsWith('star')) {
    // The digits at the end of the name say how many of the five stars are lit; without digits
    // none is.
    const count = Number(/\d+$/.exec(name)?.[0] ?? 0)
    return svg(
      130,
      26,
      [0, 1, 2, 3, 4]
        .map(i => icon('star', i < count ? amber : '#d0d5dd', i * 26, 1, 24).replace('none', 'currentColor'))
        .join(''),
    )
  }
  if (name === 'wdwzk') return poster(600, 600, '')
  if (name === 'gzq_cjxb') return goodNews()
  if (name === 'xcxlogo') return logo()
  if (name === 'znjlwhite') return svg(48, 48, rect(4, 4, 40, 40, teal, 'rx="10"'))
  if (name === 'indexbg') return poster(750, 300, '')
  if (folder === 'index' && /^\d+$/.test(name)) return banner(Number(name))
  // The lookahead leaves `videologo` and `videologoBf` to the icon table below. `xcxlogo` would
  // match as well, which is why it is tested earlier.
  if (/^(?!video|no).*logo/.test(name))
    return svg(96, 96, rect(0, 0, 96, 96, blue, 'rx="26"') + icon('trees', '#fff', 20, 20, 56))

  for (const [colour, glyphs] of icons)
    for (const [glyph, files] of Object.entries(glyphs)) {
      // Whole names are compared, not parts of the string: otherwise `yuan` would already be found
      // in `blueyuan` and show a blue check instead of a grey circle. A name listed twice would
      // get its first place in the table.
      if (!files.split(' ').includes(name)) continue
      // This glyph only marks the names that stand for a missing photo; they get a figure as large
      // as a portrait.
      if (glyph === 'circle-user-round') return person()
      // A red dot in the upper right corner for `bottom3sport`, `bottom4sred` and `red_weiliao`,
      // which otherwise share their icon with the names without one.
      const dot = /sport|sred$|^red_wei/.test(name) ? `<circle cx="40" cy="8" r="7" fill="${red}"/>` : ''
      return svg(48, 48, icon(glyph, colour, 2, 2, 44) + dot)
    }
  // `redyuan_small` gives `red`, a key of `dots`.
  const dot = /^(green|red|yellow|huangse|huise)yuan_small$/.exec(name)?.[1]
  if (dot) return svg(24, 24, `<circle cx="12" cy="12" r="8" fill="${dots[dot]}"/>`)
  return svg(48, 48, icon('image', grey, 4, 4, 40))
}

const person = () =>
  svg(
    160,
    160,
    `${rect(0, 0, 160, 160, '#e4e9f0')}<circle cx="80" cy="64" r="28" fill="#fff"/><path d="M24 160a56 56 0 0 1 112 0z" fill="#fff"/>`,
  )
