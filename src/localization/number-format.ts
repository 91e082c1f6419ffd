const known = new Map<string, Intl.NumberFormat>();

/** Returns a cached formatter, because creating one takes longer than formatting a whole list of numbers. */
export function numberFormat(language: string, options: Intl.NumberFormatOptions): Intl.NumberFormat {
  const key = `${language} ${JSON.stringify(options)}`;
  let format = known.get(key);
  if (!format) {
    format = new Intl.NumberFormat(language, options);
    known.set(key, format);
  }
  return format;
}
