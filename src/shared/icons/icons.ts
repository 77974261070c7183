// Our name of an icon, then its name in the icon package.

// Icons that only stand beside words.
export const signs = {
  menu: 'list', back: 'arrow-left', close: 'x', more: 'dots-three-outline', filter: 'sliders-horizontal',
  'chevron-right': 'caret-right', 'chevron-left': 'caret-left', 'chevron-down': 'caret-down', 'chevron-up': 'caret-up',
  'arrows-external-link': 'arrow-square-out', add: 'plus', minus: 'minus', check: 'check', delete: 'trash', share: 'share-network',
  download: 'download-simple', upload: 'upload-simple', print: 'printer', tag: 'tag', history: 'clock-counter-clockwise',
  swap: 'arrows-left-right', 'zoom-in': 'magnifying-glass-plus', 'zoom-out': 'magnifying-glass-minus', view: 'eye', privacy: 'eye-slash',
  info: 'info', success: 'check-circle', 'trend-up': 'trend-up', 'trend-down': 'trend-down', snooze: 'bell-z',
  pause: 'pause', list: 'list-bullets', programs: 'squares-four', action: 'lightning', car: 'car', walk: 'person-simple-walk',
  'sign-out': 'sign-out', connect: 'link', disconnect: 'link-break', prohibit: 'prohibit', forward: 'fast-forward',
  'add-circle': 'plus-circle',
}

// Icons that also have a two-tone picture.
export const things = {
  'location-home': 'house', search: 'magnifying-glass', settings: 'gear-six', edit: 'pencil-simple', camera: 'camera',
  folder: 'folder', lock: 'lock-key',
  fingerprint: 'fingerprint', face: 'scan-smiley', heart: 'heart', caution: 'warning', question: 'question', alerts: 'bell-ringing',
  bell: 'bell', 'thumbs-up': 'thumbs-up', offline: 'wifi-slash', wait: 'hand-palm', support: 'lifebuoy', play: 'play',
  heartbeat: 'heartbeat', 'categorize-heartfilled': 'heart', beaker: 'flask', allergies: 'flower', page: 'file-text',
  chart: 'chart-line', device: 'watch', drop: 'drop', syringe: 'syringe', dna: 'dna', brain: 'brain', tooth: 'tooth',
  thermometer: 'thermometer', scale: 'scales', steps: 'sneaker-move', sleep: 'bed', baby: 'baby', bandaid: 'bandaids',
  virus: 'virus', checklist: 'list-checks', mask: 'face-mask', wind: 'wind', ruler: 'ruler',
  stethoscope: 'stethoscope', firstaid: 'first-aid-kit', ambulance: 'ambulance', hospital: 'hospital', 'virtual-care': 'video-camera',
  'specialty-care': 'asclepius', 'physical-therapy': 'person-simple-tai-chi', calendar: 'calendar-dots', 'time-calender': 'calendar-check',
  clock: 'clock', 'location-map': 'map-trifold', 'location-locationmarker': 'map-pin', 'location-building': 'buildings',
  'location-navigator': 'compass', wheelchair: 'wheelchair',
  pill: 'pill', pills: 'pill', prescription: 'prescription', refill: 'arrows-clockwise',
  'people-kinfold': 'users-three', 'people-users': 'users', 'people-useroutline': 'user', 'people-provider': 'user-circle-plus',
  'finance-chart': 'chart-pie-slice', 'finance-money': 'coins', 'digital-wallet': 'cardholder', card: 'identification-card',
  'categorize-benefits': 'umbrella', receipt: 'receipt',
  lightbulb: 'lightbulb', journey: 'path', trophy: 'trophy', ribbon: 'medal', gift: 'gift', wellness: 'flower-lotus', star: 'star',
  books: 'books', gradcap: 'graduation-cap',
  'communication-chatmain': 'chats-circle', 'communication-chatsecondary': 'chat-circle', 'communication-chathealth': 'chat-circle-dots',
  'communication-counselor': 'hand-heart', 'communication-mail': 'envelope-simple', 'communication-phone': 'phone',
  'communication-language': 'translate',
}

/** SVG paths of a man and a woman, which the icon package lacks, on its 256 x 256 grid. */
export const figures = {
  'people-man': 'M76 100V84a52 52 0 0 1 104 0v16a52 52 0 0 1-104 0ZM76 88c32 2 56-6 68-24 8 14 20 22 36 24M32 220c14-32 40-52 70-58M224 220c-14-32-40-52-70-58',
  'people-woman': 'M84 168H44c14-20 16-44 16-72a68 68 0 0 1 136 0c0 28 2 52 16 72h-40M88 92c34 2 58-8 70-28 4 14 10 22 14 28v12a42 42 0 0 1-84 0ZM32 224c16-28 52-48 96-48s80 20 96 48',
}
