import { plugins } from './plugins';

/** Plays the sound of a call through the loudspeaker instead of the earpiece. Only iOS leaves this choice to the
 *  application. */
export function setLoudspeaker(isOn: boolean): void {
  plugins.cordova?.plugins?.audioroute?.overrideOutput(
    isOn ? 'speaker' : 'default',
    () => {},
    (error) => console.error('The sound stays where it was:', error),
  );
}
