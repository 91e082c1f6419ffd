exports.default = class Habits {
  constructor(protocol) {
    this.protocol = protocol;
  }

  /** Returns the latest answers to the questionnaire. */
  last() {
    return (this.protocol.clientItems ?? []).findLast(({ type }) => type === 'form');
  }

  show() {
    vemo.client.moduleService.getModuleByName('messages').openFilledForm(this.last());
  }
};
