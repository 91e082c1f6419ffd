const EXERCISES = 3;

/** How much of today's exercises is done. */
exports.default = class Progress {
  constructor(protocol, locals) {
    this.protocol = protocol;
    this.texts = locals.current;
  }

  draw(h) {
    const ready = () => vemo.client.protocolOperations.componentReady('back-progress');
    const Progress = () => {
      const today = new Date().toDateString();
      const items = this.protocol.clientItems ?? [];
      const done = items.filter(({ dateCreated }) => new Date(dateCreated).toDateString() === today).length;
      const label = `${this.texts.today} ${done}/${EXERCISES}`;
      return [label, h('progress', { value: done, max: EXERCISES, 'aria-label': label })];
    };
    return h(Progress, { onVnodeMounted: ready });
  }
};
