const LINE_END = '\r\n';

/** Returns the index of the first line found that begins with `prefix` and contains `substring`. */
export function findSdpLine(
  lines: string[],
  /** index at which the search begins; with "desc", -1 stands for the last line */
  start: number,
  /** index before which the search ends; -1 stands for the end of `lines` */
  end: number,
  prefix: string,
  substring = '',
  /** With "asc", the search goes from `start` forwards to `end`. With "desc", it goes from `start` back to the first
   *  line, and `end` is ignored. */
  direction: 'asc' | 'desc' = 'asc',
): number | undefined {
  const fits = (line: string) => line.startsWith(prefix) && line.toLowerCase().includes(substring.toLowerCase());
  const isUp = direction === 'desc';
  const [from, to] = isUp ? [0, start === -1 ? lines.length : start + 1] : [start, end === -1 ? lines.length : end];
  const part = lines.slice(from, to);
  const index = isUp ? part.findLastIndex(fits) : part.findIndex(fits);
  return index === -1 ? undefined : from + index;
}

export function moveCodecFirst(mediaLine: string, payloadType: string): string {
  const fields = mediaLine.split(' ');
  return [...fields.slice(0, 3), payloadType, ...fields.slice(3).filter((field) => field !== payloadType)].join(' ');
}

/** Returns the session description with `codec`, such as "VP8/90000", as the first choice for `kind`. */
export function preferVideoCodec(description: string, kind: string, codec: string): string {
  if (!codec) return description;
  const lines = description.split(LINE_END);
  const media = findSdpLine(lines, 0, -1, 'm=', kind);
  if (media === undefined) return description;
  let line = findSdpLine(lines, -1, -1, 'a=rtpmap', codec, 'desc');
  while (line !== undefined) {
    const payloadType = /^a=rtpmap:(\d+) [\w-]+\/\d+/.exec(lines[line]!)?.[1];
    if (payloadType) lines[media] = moveCodecFirst(lines[media]!, payloadType);
    line = line > 0 ? findSdpLine(lines, line - 1, -1, 'a=rtpmap', codec, 'desc') : undefined;
  }
  return lines.join(LINE_END);
}
