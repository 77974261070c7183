/** Without the "+1" at its front; numbers of other countries keep their code. */
export const nationalPhone = <Phone extends string | null | undefined>(phone: Phone) =>
  phone?.replace(/^\+1/, '') as Phone extends string ? string : Phone
