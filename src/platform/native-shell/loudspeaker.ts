import { plugins } from './plugins';

/** Chooses whether the sound of a call comes from the loudspeaker or from the earpiece. Only on iOS can the application
 *  choose this. */
export function setLoudspeaker(isOn: boolean): void {
  plugins.cordova?.plugins?.audioroute?.overrideOutput(
    isOn ? 'speaker' : 'default',
    () => {},
    (error) => console.error('The sound stays where it was:', error),
  );
}
