const known = new Map<string, Intl.NumberFormat>();

/** Making a formatter costs more than writing a whole list of numbers with it. */
export function numberFormat(language: string, options: Intl.NumberFormatOptions): Intl.NumberFormat {
  const key = `${language} ${JSON.stringify(options)}`;
  let format = known.get(key);
  if (!format) {
    format = new Intl.NumberFormat(language, options);
    known.set(key, format);
  }
  return format;
}
