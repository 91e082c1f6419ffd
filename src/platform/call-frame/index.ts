/** The video room of an outside service, shown in a frame over the page. */
export interface CallFrame {
  readonly element: HTMLElement;
  on<Name extends keyof FrameEvents>(event: Name, handler: (record: FrameEvents[Name]) => void): void;
  join(options: JoinOptions): Promise<unknown>;
  participantCount(): number;
  destroy(): void;
}

interface FrameEvents {
  'joined-meeting': object;
  'participant-joined': object;
  'left-meeting': object;
  'camera-error': object;
  error: { errorMsg: string };
}

export interface JoinOptions {
  url: string;
  showLeaveButton: boolean;
  showFullscreenButton: boolean;
  userName: string;
  lang: string;
}

export interface FrameOptions {
  iframeStyle: Partial<CSSStyleDeclaration>;
  /** false: without a camera */
  videoSource: boolean;
}

/** What the service's library puts on the page of a deployment that uses it. */
interface FrameLibrary {
  createFrame(options: FrameOptions): {
    iframe(): HTMLElement;
    on: CallFrame['on'];
    join: CallFrame['join'];
    participantCounts(): { present: number };
    destroy(): void;
  };
}

/** Nothing without the library. */
export function createCallFrame(options: FrameOptions): CallFrame | undefined {
  const { callFrameLibrary } = globalThis as { callFrameLibrary?: FrameLibrary };
  const frame = callFrameLibrary?.createFrame(options);
  return (
    frame && {
      element: frame.iframe(),
      on: (event, handler) => frame.on(event, handler),
      join: (join) => frame.join(join),
      participantCount: () => frame.participantCounts().present,
      destroy: () => frame.destroy(),
    }
  );
}
