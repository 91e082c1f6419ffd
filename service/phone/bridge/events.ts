let isReady = false;

/** Makes sure that listeners of `deviceready` are also called if they are added after this event, as on a real
 *  phone. */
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
