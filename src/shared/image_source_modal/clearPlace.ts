/** Where EXIF data begins: with its byte order, "II" or "MM", and the number 42. */
const BEGINNINGS = /II\*\0|MM\0\*/g
/** The location in XMP data, which photo editors add: `exif:GPSLatitude="33,31N"`, or an element of that name. */
const IN_XMP = /exif:GPS\w+="[^"]*"|<(exif:GPS\w+)>[^<]*<\/\1>/g
const GPS = 0x8825
/** The highest tag of a GPS record. */
const LAST_TAG = 31
/** No value of a GPS record has more bytes. A broken one could otherwise clear the picture, too. */
const LONGEST = 1000
/** Bytes of a value, by the number of its type. */
const SIZES = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8]

/** The stretches, from and to, that hold the GPS record of the EXIF data at `start`. */
function placeIn(bytes: Uint8Array, start: number): [number, number][] {
  const view = new DataView(bytes.buffer, start)
  const isLittle = bytes[start] === 'I'.charCodeAt(0)
  const short = (at: number) => view.getUint16(at, isLittle)
  const long = (at: number) => view.getUint32(at, isLittle)
  /** Each record has its number of entries, then the entries: tag, type, number of values, and the values or where they are. */
  const entriesAt = (at: number) => Array.from({ length: short(at) }, (_, index) => at + 2 + index * 12)

  const pointer = entriesAt(long(4)).find((entry) => short(entry) === GPS)
  if (!pointer) return []
  const record = long(pointer + 8)
  const entries = entriesAt(record)
  // Pixels can look like EXIF data. They stay.
  if (entries.some((entry) => short(entry) > LAST_TAG)) return []
  const values = entries.map((entry): [number, number] => [long(entry + 8), SIZES[short(entry + 2)]! * long(entry + 4)])
  return [[record, 2 + entries.length * 12], ...values.filter(([, length]) => length > 4 && length <= LONGEST)]
    .map(([at, length]) => [start + at!, start + at! + length!])
}

/** Clears the location within a photo's metadata. All else stays as it is, byte by byte. */
export async function clearPlace(photo: Blob): Promise<Uint8Array<ArrayBuffer>> {
  const bytes = new Uint8Array(await photo.arrayBuffer())
  // With one letter for each byte, places in the text are those in the file.
  const text = new TextDecoder('latin1').decode(bytes)
  for (const { index } of text.matchAll(BEGINNINGS)) {
    try {
      for (const stretch of placeIn(bytes, index)) bytes.fill(0, ...stretch)
    } catch { /* These bytes only look like EXIF data. */ }
  }
  for (const { 0: { length }, index } of text.matchAll(IN_XMP)) bytes.fill(' '.charCodeAt(0), index, index + length)
  return bytes
}
