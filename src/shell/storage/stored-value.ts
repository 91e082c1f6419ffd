import type { DeviceStorage } from './device-storage';

type Items = Pick<DeviceStorage, 'getItem' | 'setItem' | 'removeItem'>;

/** One value in the device's storage. A value that can't be parsed counts as missing. */
export class StoredValue<Value> {
  constructor(
    private readonly items: Items,
    readonly key: string,
    private readonly format: Format<Value>,
  ) {}

  read(): Value | undefined {
    const text = this.items.getItem(this.key);
    return text === null ? undefined : this.format.parse(text);
  }

  write(value: Value): void {
    this.items.setItem(this.key, this.format.toText(value));
  }

  remove(): void {
    this.items.removeItem(this.key);
  }

  /** Reads the value and removes it. */
  take(): Value | undefined {
    const value = this.read();
    this.remove();
    return value;
  }
}

export interface Format<Value> {
  parse(text: string): Value | undefined;
  toText(value: Value): string;
}

export const plainText: Format<string> = { parse: (text) => text, toText: (text) => text };

/** Format for objects, numbers and booleans. */
export const json = <Value>(): Format<Value> => ({ parse: parseJson, toText: JSON.stringify });

export function parseJson<Value>(text: string): Value | undefined {
  try {
    return JSON.parse(text) as Value;
  } catch {
    return undefined;
  }
}
