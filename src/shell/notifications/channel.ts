/** One way of the service to reach the user. */
export interface Channel {
  /** This device has it, and this deployment uses it. */
  isOffered(): boolean;
  /** Registers the device, and asks the user first where that is needed. */
  connect(): void | Promise<void>;
  /** Ends it: nothing for this user arrives here any more. Rejects when the service couldn't be told. */
  disconnect(): void | Promise<void>;
}
