import { devices } from '@playwright/test';
import { EngineTab } from './engine-tab';
import { type FirefoxSettings, startFirefox } from './firefox';
import { startWebKit } from './webkit';

const start = { firefox: startFirefox, webkit: startWebKit };

export type EngineName = keyof typeof start;

interface Size {
  width: number;
  height: number;
}

/** Opens a window in a browser engine. A narrow window stands for an iPhone, but Firefox has none below 500 pixels. */
export async function openTab(name: EngineName, size: Size, baseURL?: string, settings?: FirefoxSettings) {
  const isPhone = size.width < 600;
  const engine = await start[name](isPhone ? devices['iPhone 15'].userAgent : undefined, settings);
  try {
    return { tab: await EngineTab.open(engine, size, baseURL), end: () => engine.end() };
  } catch (error) {
    await engine.end();
    throw error;
  }
}
