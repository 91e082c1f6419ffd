/** Password in a session description. It must not be logged, because anybody who has it can join the connection. */
const PASSWORD = /^a=ice-pwd:.*(\r?\n|$)/gm;

const withoutPassword = (sdp: string | undefined): string | null => sdp?.replace(PASSWORD, '') ?? null;

/** Returns a copy of any data without the passwords of session descriptions. */
export const withoutPasswords = <Data>(data: Data): Data =>
  JSON.parse(
    JSON.stringify(data ?? null, (_key, value) => (typeof value === 'string' ? value.replace(PASSWORD, '') : value)),
  );

const ofDescription = (description: RTCSessionDescription | null | undefined) =>
  description ? { type: description.type, sdp: withoutPassword(description.sdp) } : null;

/** Returns what `read` returns, or an empty object if it throws. */
function safely<Snapshot extends object>(read: () => Snapshot): Snapshot | object {
  try {
    return read();
  } catch (error) {
    console.warn(error);
    return {};
  }
}

/** Returns the state of a connection for the log. For any other `target`, all fields are null. */
export const connectionSnapshot = (target: EventTarget | null) =>
  safely(() => {
    const pc = (target ?? {}) as Partial<RTCPeerConnection>;
    return {
      canTrickleIceCandidates: pc.canTrickleIceCandidates ?? null,
      connectionState: pc.connectionState ?? null,
      currentLocalDescription: ofDescription(pc.currentLocalDescription),
      currentRemoteDescription: ofDescription(pc.currentRemoteDescription),
      iceConnectionState: pc.iceConnectionState ?? null,
      iceGatheringState: pc.iceGatheringState ?? null,
      localDescription: ofDescription(pc.localDescription),
      pendingLocalDescription: ofDescription(pc.pendingLocalDescription),
      pendingRemoteDescription: ofDescription(pc.pendingRemoteDescription),
      remoteDescription: ofDescription(pc.remoteDescription),
      sctp: pc.sctp ? String(pc.sctp.state) : null,
      signalingState: pc.signalingState ?? null,
    };
  });

export const trackSnapshot = (track: MediaStreamTrack) =>
  safely(() => {
    const { enabled, id, kind, label, muted, readyState } = track;
    return { enabled, id, kind, label: label || '', muted, readyState };
  });

export const streamSnapshot = (stream: MediaStream) =>
  safely(() => ({ active: stream.active, id: stream.id, tracks: stream.getTracks().map(trackSnapshot) }));
