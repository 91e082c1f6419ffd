/** Names joined by points. The last one may be a method that takes one text. */
export interface Path {
  path: string;
  argument?: string;
}

export type Bindings = Record<string, Path>;

export interface ElementBindings {
  [name: string]: Path | Bindings;
}

const TOKEN = /\s*(?:([{}:,])|([^\s{}:,()']+)(?:\('([^']*)'\))?)\s*/y;

/** Reads the "data-bind" of an element: "text: doctor.name", "disabled: isFull, events: { change: save, blur: check }",
 *  "text: getText('intro.title')". */
export function readBindings(text: string): ElementBindings {
  TOKEN.lastIndex = 0;
  const fail = (): never => {
    throw new Error(`This binding can't be read: "${text}"`);
  };

  const next = () => TOKEN.exec(text) ?? fail();
  const name = () => next()[2] ?? fail();
  const sign = (wanted: string) => next()[1] === wanted || fail();
  /** Goes on only when the sign comes next. */
  const maybe = (wanted: string) => {
    const { lastIndex } = TOKEN;
    if (TOKEN.exec(text)?.[1] === wanted) return true;
    TOKEN.lastIndex = lastIndex;
    return false;
  };
  const path = (): Path => {
    const [, , path = fail(), argument] = next();
    return { path, argument };
  };
  function pairs<Value>(value: () => Value): Record<string, Value> {
    const found: Record<string, Value> = {};
    do {
      const key = name();
      sign(':');
      found[key] = value();
    } while (maybe(','));
    return found;
  }
  const group = () => {
    const found = pairs(path);
    sign('}');
    return found;
  };

  const bindings = pairs(() => (maybe('{') ? group() : path()));
  if (TOKEN.lastIndex < text.length) fail();
  return bindings;
}
