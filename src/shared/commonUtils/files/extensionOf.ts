/** What follows the last "." in lower case; the whole name where there is none. */
export const extensionOf = (fileName: string) => fileName.split('.').pop()!.toLowerCase()
