const DAY = 86_400_000;

exports.default = class Count {
  constructor(protocol, locals) {
    this.protocol = protocol;
    this.texts = locals.current;
  }

  /** Returns the number of days since the installation. The service adds the first entry at the installation, so the
   *  date of this entry is used. */
  days() {
    const [first] = this.protocol.serverItems ?? [];
    return first ? Math.max(0, Math.floor(($dh.getCurrentDate() - new Date(first.dateCreated)) / DAY)) : 0;
  }

  resisted() {
    return (this.protocol.clientItems ?? []).length;
  }

  tip() {
    const count = this.resisted();
    return count ? this.texts[`tip${count % 3}`] : '';
  }
};
