/** WebDriver commands that the tests use: their names in Firefox, and the requests to WebKit's driver. */
export const commands = {
  open: ['WebDriver:Navigate', 'POST', 'url'],
  back: ['WebDriver:Back', 'POST', 'back'],
  reload: ['WebDriver:Refresh', 'POST', 'refresh'],
  resize: ['WebDriver:SetWindowRect', 'POST', 'window/rect'],
  run: ['WebDriver:ExecuteScript', 'POST', 'execute/sync'],
  act: ['WebDriver:PerformActions', 'POST', 'actions'],
  picture: ['WebDriver:TakeScreenshot', 'GET', 'screenshot'],
  windows: ['WebDriver:GetWindowHandles', 'GET', 'window/handles'],
  choose: ['WebDriver:SwitchToWindow', 'POST', 'window'],
  enter: ['WebDriver:SwitchToFrame', 'POST', 'frame'],
} as const;

export interface Engine {
  send<Value = void>(command: keyof typeof commands, values?: object): Promise<Value>;
  end(): Promise<void>;
}
