import { plugins } from './plugins';

/** Sends the sound of a call to the loudspeaker instead of the ear. Only iOS leaves that to the application. */
export function setLoudspeaker(isOn: boolean): void {
  plugins.cordova?.plugins?.audioroute?.overrideOutput(
    isOn ? 'speaker' : 'default',
    () => {},
    (error) => console.error('The sound stays where it was:', error),
  );
}
