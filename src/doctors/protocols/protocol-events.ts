/** Ids of the actions in the menu of an open protocol. */
export const protocolEvents = { uninstallProtocol: 'uninstallProtocol' } as const;
