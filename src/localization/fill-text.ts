type Value = string | number;

/** Replaces the placeholders "{0}", "{1}" … of a text by the further arguments, in their order. */
export const format = (text: string, ...values: Value[]): string =>
  text.replace(/\{(\d+)\}/g, (place, index: number) => String(values[index] ?? place));

/** Replaces the named placeholders of a text: "{count}", "{{parentName}}" or "${name}". */
export const fill = (text: string, values: Record<string, Value>): string =>
  text.replace(/\$?\{{1,2}(\w+)\}{1,2}/g, (place, name: string) => String(values[name] ?? place));
