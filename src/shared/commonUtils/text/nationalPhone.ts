/** Without the "+1" at its front, and then in bare digits; numbers of other countries keep their code. */
export const nationalPhone = <Phone extends string | null | undefined>(phone: Phone) =>
  phone?.replace(/^\+1(?:\D*(\d{3})\D*(\d{3})\D*(\d{4})$)?/, '$1$2$3') as Phone extends string ? string : Phone
