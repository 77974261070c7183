const kindOf = (file: File) => file.type.split('/')[0]

/** Both are false without a file, so no error shows before one is chosen. */
export const isValidFileType = (file: File | null | undefined, kind: string) => !!file && kindOf(file) === kind
export const isInvalidFileType = (file: File | null | undefined, kind: string) => !!file && kindOf(file) !== kind
