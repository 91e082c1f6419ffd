import { DeviceStorage } from '../storage/device-storage';
import { parseJson } from '../storage/stored-value';
import type { UserData } from '../user/user-data';

const TEXTS = ['medicineHtmlsBasePath', 'labPanelsVersion', 'conditionInfoVersion'] as const;

type UserValues = Pick<UserData, 'connectToMD' | (typeof TEXTS)[number]>;

/** Returns the part of the user data that only the patient's application uses. */
export const userValuesOf = (data: UserData): UserValues => ({
  connectToMD: data.connectToMD === true,
  ...Object.fromEntries(TEXTS.map((name) => [name, data[name] ?? ''])),
});

export function storeUserValues(values: UserValues, area: Storage): void {
  const storage = new DeviceStorage(() => area);
  for (const [name, value] of Object.entries(values)) storage.setItem(name, String(value));
}

/** Returns the known values, and reads the missing ones from the storage. */
export function readUserValues(area: Storage, known: Partial<UserValues>): UserValues {
  const storage = new DeviceStorage(() => area);
  return {
    connectToMD: known.connectToMD ?? parseJson(storage.getItem('connectToMD') ?? '') === true,
    ...Object.fromEntries(TEXTS.map((name) => [name, known[name] ?? storage.getItem(name) ?? ''])),
  };
}
