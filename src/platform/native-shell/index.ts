export type { Device } from './device';
export { createNativeShell, type NativeShell } from './native-shell';
export type { Permission, Permissions } from './permissions';
export type { AppLink, InAppWindow, PushChannel, PushConnection, PushNotice, PushOptions } from './plugins';
export type { SecureStorage } from './secure-storage';
export type { ShellMicrophone } from './shell-microphone';
export type { SignInPlugins } from './sign-in-plugins';
