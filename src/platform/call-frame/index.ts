/** Video room of an external service, shown in an iframe over the page. */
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
  /** False if the user joins without a camera. */
  videoSource: boolean;
}

/** Global object of the external video service's library. Only deployments that use this service load the library. */
interface FrameLibrary {
  createFrame(options: FrameOptions): {
    iframe(): HTMLElement;
    on: CallFrame['on'];
    join: CallFrame['join'];
    participantCounts(): { present: number };
    destroy(): void;
  };
}

/** Creates the iframe of a video room. Returns undefined if the page hasn't loaded the video service's library. */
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
