/** What can be done with an open protocol. */
export const protocolEvents = { uninstallProtocol: 'uninstallProtocol' } as const;
