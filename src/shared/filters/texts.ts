import { Orvia } from '@/core/orvia'

const filters = {
  /** Writes ten digits as "(213) 373-4253". */
  tel(text?: string | null): string {
    const phone = text?.trim() ?? ''
    return phone.length === 10 ? `(${phone.slice(0, 3)}) ${phone.slice(3, 6)}-${phone.slice(6)}` : phone
  },

  ovTruncate: (text: string | null | undefined, length: number, suffix = '...'): string =>
    text && text.length > length ? text.slice(0, length) + suffix : text ?? '',

  /** For views from outside packages, which mark addresses as trusted. Here that isn't needed. */
  trustUrl: (url: string): string => url,

  stripURLProtocol: (url?: string | null): string => url?.replace(/^.*?:\/\//, '') ?? '',
}

type TextFilters = typeof filters
declare module '@/core/orvia' { interface Filters extends TextFilters {} }
Object.assign(Orvia.filters, filters)
