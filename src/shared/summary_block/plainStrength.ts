/** Strengths such as "40.0" and "2.5-.025" are easily misread tenfold, so they read "40" and "2.5-0.025". */
export const plainStrength = (strength?: string | number | null) => String(strength ?? '')
  .replace(/(\d?)(\.\d+)/g, (_, digit: string, decimals: string) => (digit || '0') + decimals.replace(/\.?0+$/, ''))
