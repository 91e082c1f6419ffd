import { randomBytes, randomUUID } from 'node:crypto';
import { createSocket, type RemoteInfo, type Socket } from 'node:dgram';
import { networkInterfaces } from 'node:os';
import type { DtlsServer, RTCCertificate, RtpPacket, SrtcpSession, SrtpSession } from 'werift';
import { bindingAnswer, isBindingRequest, isStun } from './stun';

type Library = typeof import('werift');

/** Library for media connections. It is large, so it is loaded only when the first video call begins. */
let library: Promise<{ werift: Library; certificate: RTCCertificate }> | undefined;
const loadLibrary = async () => {
  const werift = await import('werift');
  return { werift, certificate: await werift.RTCDtlsTransport.SetupCertificate() };
};

/** Returns the IPv4 addresses of this machine. The first one isn't enough, because Firefox doesn't connect to
 *  127.0.0.1. */
const ownAddresses = (): string[] => {
  const others = Object.values(networkInterfaces()).flatMap((addresses) => addresses ?? []);
  return [
    '127.0.0.1',
    ...others.flatMap(({ address, family, internal }) => (family === 'IPv4' && !internal ? address : [])),
  ];
};
const AES_128_HMAC_SHA1_80 = 1;
const isDtls = (packet: Buffer): boolean => packet[0]! > 19 && packet[0]! < 64;

/** Media connection between a page and the media server. It carries either the tracks that the page sends or those that
 *  it receives. */
export class MediaLine {
  readonly id = randomUUID();
  /** time of the last packet from the page */
  heardAt = Date.now();
  onRtp?: (packet: RtpPacket) => void;
  onRtcp?: (packet: Buffer) => void;
  /** Called as soon as the page can receive media. */
  onOpen?: () => void;
  readonly #name = randomBytes(4).toString('hex');
  readonly #password = randomBytes(16).toString('hex');
  readonly #socket: Socket = createSocket('udp4');
  readonly #addresses = ownAddresses();
  #page?: RemoteInfo;
  #dtls?: DtlsServer;
  #media?: SrtpSession;
  #control?: SrtcpSession;

  private constructor(
    private readonly werift: Library,
    private readonly certificate: RTCCertificate,
  ) {}

  static async open(): Promise<MediaLine> {
    library ??= loadLibrary();
    const { werift, certificate } = await library;
    const line = new MediaLine(werift, certificate);
    await new Promise<void>((resolve) => line.#socket.bind(0, resolve));
    line.#listen();
    return line;
  }

  /** Parameters with which the page connects. */
  get parameters() {
    const { port } = this.#socket.address();
    const iceCandidates = this.#addresses.map((address, index) => ({
      foundation: String(index),
      priority: index + 1,
      protocol: 'udp',
      port,
      type: 'host',
      address,
      ip: address,
    }));
    const fingerprints = this.certificate.getFingerprints().map(({ algorithm, value }) => ({ algorithm, value }));
    return {
      id: this.id,
      iceParameters: { usernameFragment: this.#name, password: this.#password, iceLite: true },
      iceCandidates,
      dtlsParameters: { role: 'auto', fingerprints },
    };
  }

  sendRtp({ header, payload }: RtpPacket): void {
    if (this.#media) this.#send(this.#media.encrypt(payload, header));
  }

  sendRtcp(packet: Buffer): void {
    if (this.#control) this.#send(this.#control.encrypt(packet));
  }

  close(): void {
    this.#media = this.#control = undefined;
    this.#socket.close();
  }

  #send(packet: Buffer): void {
    if (this.#page) this.#socket.send(packet, this.#page.port, this.#page.address);
  }

  #listen(): void {
    const { werift, certificate } = this;
    const socket = this.#socket;
    // Lets the process end even if a call is still open.
    socket.unref();
    const way = {
      type: 'udp',
      closed: false,
      onData: (_packet: Buffer, _from: [string, number]) => {},
      send: async (packet: Buffer) => this.#send(packet),
      close: async () => {},
      address: socket.address(),
    };
    this.#dtls = new werift.DtlsServer({
      cert: certificate.certPem,
      key: certificate.privateKey,
      signatureHash: certificate.signatureHash,
      transport: way as never,
      srtpProfiles: [AES_128_HMAC_SHA1_80],
      extendedMasterSecret: true,
      certificateRequest: true,
    });
    this.#dtls.onError.subscribe((error) => console.error('Media server:', error.message));
    this.#dtls.onConnect.subscribe(() => this.#unlock());
    socket.on('message', (packet, from) => {
      // Ignores packets that don't come from the machine on which this service runs.
      if (!this.#addresses.includes(from.address)) return;
      this.heardAt = Date.now();
      if (isStun(packet)) {
        if (!isBindingRequest(packet)) return;
        this.#page = from;
        this.#send(bindingAnswer(packet, from, this.#password));
      } else if (isDtls(packet)) way.onData(packet, [from.address, from.port]);
      else this.#take(packet);
    });
  }

  #unlock(): void {
    const { localKey, localSalt, remoteKey, remoteSalt } = this.#dtls!.extractSessionKeys(16, 14);
    const keys = {
      localMasterKey: localKey,
      localMasterSalt: localSalt,
      remoteMasterKey: remoteKey,
      remoteMasterSalt: remoteSalt,
    };
    this.#media = new this.werift.SrtpSession({ keys, profile: AES_128_HMAC_SHA1_80 });
    this.#control = new this.werift.SrtcpSession({ keys, profile: AES_128_HMAC_SHA1_80 });
    this.onOpen?.();
  }

  #take(packet: Buffer): void {
    if (!this.#media || !this.#control) return;
    try {
      if (this.werift.isRtcp(packet)) this.onRtcp?.(this.#control.decrypt(packet));
      else this.onRtp?.(this.werift.RtpPacket.deSerialize(this.#media.decrypt(packet)));
    } catch {
      // Ignored, because duplicate and foreign packets are normal in any network.
    }
  }
}
