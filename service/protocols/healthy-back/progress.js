/**
 * Draws a label and a progress bar from the client items dated today, for example "Today 2/3"
 * after two of them.
 */
const EXERCISES = 3;

/** Component that shows how many of today's exercises are done. */
exports.default = class Progress {
  constructor(protocol, locals) {
    this.protocol = protocol;
    this.texts = locals.current;
  }

  draw(h) {
    const ready = () => vemo.client.protocolOperations.componentReady('back-progress');
    const Progress = () => {
      // Read inside the component, so that each rendering uses the current list.
      const items = this.protocol.clientItems ?? [];
      const done = items.filter(({ dateCreated }) => $dh.isToday(dateCreated)).length;
      const label = `${this.texts.today} ${done}/${EXERCISES}`;
      return [label, h('progress', { value: done, max: EXERCISES, 'aria-label': label })];
    };
    // Reports readiness only after mounting, when the element exists.
    return h(Progress, { onVnodeMounted: ready });
  }
};
