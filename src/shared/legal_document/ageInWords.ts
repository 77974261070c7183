const NUMBERS = {
  en: [
    'one', 'two', 'three', 'four', 'five', 'six', 'seven', 'eight', 'nine', 'ten', 'eleven', 'twelve', 'thirteen', 'fourteen',
    'fifteen', 'sixteen', 'seventeen', 'eighteen', 'nineteen', 'twenty',
  ],
  es: [
    'uno', 'dos', 'tres', 'cuatro', 'cinco', 'seis', 'siete', 'ocho', 'nueve', 'diez', 'once', 'doce', 'trece', 'catorce',
    'quince', 'dieciséis', 'de diecisiete', 'dieciocho', 'diecinueve', 'veinte',
  ],
}

/** Contracts write an age out and repeat it as a number. Beyond twenty the number alone has to do. */
export const ageInWords = (age: number, language: string) => NUMBERS[language === 'en' ? 'en' : 'es'][age - 1] ?? ''
