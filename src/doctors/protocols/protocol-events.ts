/** Actions for an open protocol. */
export const protocolEvents = { uninstallProtocol: 'uninstallProtocol' } as const;
