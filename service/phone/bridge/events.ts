let isReady = false;

/** Calls late listeners of `deviceready` at once if the phone is already ready, as the real bridge does. */
export function keepReadiness(): void {
  const listen = document.addEventListener.bind(document);
  document.addEventListener = (type: string, handler: EventListener, options?: AddEventListenerOptions) => {
    if (type === 'deviceready' && isReady) setTimeout(handler);
    else listen(type, handler, options);
  };
}

export const raise = (event: 'backbutton' | 'deviceready' | 'pause' | 'resume'): boolean =>
  document.dispatchEvent(new Event(event));

export function becomeReady(): void {
  isReady = true;
  raise('deviceready');
}
