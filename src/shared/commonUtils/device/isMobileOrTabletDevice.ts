const PHONES = new RegExp([
  '(android|bb\\d+|meego).+mobile', 'avantgo', 'bada/', 'blackberry', 'blazer', 'compal', 'elaine', 'fennec', 'hiptop',
  'iemobile', 'ip(hone|od)', 'iris', 'kindle', 'lge ', 'maemo', 'midp', 'mmp', 'mobile.+firefox', 'netfront',
  'opera m(ob|in)i', 'palm( os)?', 'phone', 'p(ixi|re)/', 'plucker', 'pocket', 'psp', 'series(4|6)0', 'symbian', 'treo',
  'up\\.(browser|link)', 'vodafone', 'wap', 'windows ce', 'xda', 'xiino', 'android', 'ipad', 'playbook', 'silk',
].join('|'), 'i')

/** Whether the browser reports a phone or tablet, however wide its window is. */
export const isMobileOrTabletDevice = (): boolean => PHONES.test(navigator.userAgent || navigator.vendor)
