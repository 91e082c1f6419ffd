/** Way in which the service can reach the user, such as push notifications. */
export interface Channel {
  /** Returns whether this device supports the channel and this deployment uses it. */
  isOffered(): boolean;
  /** Registers the device. Asks the user first if that is required. */
  connect(): void | Promise<void>;
  /** Ends the registration, so that this device gets nothing more for this user. Rejects if the service can't be
   *  reached. */
  disconnect(): void | Promise<void>;
}
