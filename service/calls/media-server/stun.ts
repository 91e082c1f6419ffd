import { createHmac } from 'node:crypto';
import type { RemoteInfo } from 'node:dgram';
import { crc32 } from 'node:zlib';

const SUCCESS = 0x0101;
const COOKIE = 0x2112;
const FINGERPRINT_MASK = 0x5354554e;
const attributes = { mappedAddress: 0x0020, integrity: 0x0008, fingerprint: 0x8028 };

export const isStun = (packet: Buffer): boolean => packet[0]! < 2;

export const isBindingRequest = (packet: Buffer): boolean => packet.readUInt16BE(0) === 1;

function attribute(type: number, value: Buffer): Buffer {
  const head = Buffer.alloc(4);
  head.writeUInt16BE(type, 0);
  head.writeUInt16BE(value.length, 2);
  return Buffer.concat([head, value]);
}

/** Returns the reply to a browser's STUN request. It says that the packet has arrived, and from which address. */
export function bindingAnswer(request: Buffer, { address, port }: RemoteInfo, password: string): Buffer {
  const transaction = request.subarray(4, 20);
  const withHead = (body: Buffer, length: number) => {
    const head = Buffer.alloc(4);
    head.writeUInt16BE(SUCCESS, 0);
    head.writeUInt16BE(length, 2);
    return Buffer.concat([head, transaction, body]);
  };
  const mapped = Buffer.alloc(8);
  mapped[1] = 1;
  mapped.writeUInt16BE(port ^ COOKIE, 2);
  // The protocol wants the address to be XORed with the cookie, which has four bytes like the address. `COOKIE`
  // contains only the first two of them, which are enough for the port. All four are at the start of `transaction`, so
  // they are taken from there.
  for (const [index, part] of address.split('.').entries()) mapped[4 + index] = Number(part) ^ transaction[index]!;
  // The signature covers the header, whose length field must already include the signature.
  const place = attribute(attributes.mappedAddress, mapped);
  const signature = createHmac('sha1', password)
    .update(withHead(place, place.length + 24))
    .digest();
  const signed = Buffer.concat([place, attribute(attributes.integrity, signature)]);
  const sum = Buffer.alloc(4);
  sum.writeUInt32BE((crc32(withHead(signed, signed.length + 8)) ^ FINGERPRINT_MASK) >>> 0);
  return withHead(Buffer.concat([signed, attribute(attributes.fingerprint, sum)]), signed.length + 8);
}
