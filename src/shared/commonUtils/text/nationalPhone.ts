/** Removes a leading "+1", or the 1 of eleven digits, and then all but the digits. Numbers of other countries keep their code. */
export const nationalPhone = <Phone extends string | null | undefined>(phone: Phone) =>
  phone?.replace(/^(?:\+1|1(?=\d{10}(?!\d)))(?:\D*(\d{3})\D*(\d{3})\D*(\d{4})$)?/, '$1$2$3') as Phone extends string ? string : Phone
