type Value = string | number;

/** Puts values into the places "{0}", "{1}" … of a text, in the order of the arguments. */
export const format = (text: string, ...values: Value[]): string =>
  text.replace(/\{(\d+)\}/g, (place, index: number) => String(values[index] ?? place));

/** Puts values into the named places of a text: "{count}", "{{parentName}}" or "${name}". */
export const fill = (text: string, values: Record<string, Value>): string =>
  text.replace(/\$?\{{1,2}(\w+)\}{1,2}/g, (place, name: string) => String(values[name] ?? place));
