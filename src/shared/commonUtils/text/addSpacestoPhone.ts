/** With spaces, screen readers say the groups of a number instead of one large figure. */
export const addSpacestoPhone = (phone: string): string => `${phone.slice(0, 3)} ${phone.slice(3, 6)} ${phone.slice(6)}`
