exports.default = class Habits {
  constructor(protocol) {
    this.protocol = protocol;
  }

  /** the newest answers */
  last() {
    return (this.protocol.clientItems ?? []).findLast(({ type }) => type === 'form');
  }

  show() {
    vemo.client.moduleService.getModuleByName('messages').openFilledForm(this.last());
  }
};
