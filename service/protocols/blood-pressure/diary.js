/** Returns whether `value` lies between the limits. Any value outside them must be a typing error. */
const isBetween = (value, lowest, highest) => value >= lowest && value <= highest;

exports.default = class Diary {
  constructor(protocol, locals) {
    this.protocol = protocol;
    this.texts = locals.current;
  }

  keep(items) {
    const [{ pulse, ...pressure }] = items;
    const [systolic, diastolic] = [Number(pressure.systolic), Number(pressure.diastolic)];
    const isLikely = isBetween(systolic, 55, 250) && isBetween(diastolic, 30, systolic - 1);
    if (!isLikely || (pulse && !isBetween(Number(pulse), 30, 350))) throw this.texts.unlikely;
    const addVitals = (record) =>
      Promise.all([
        $ps.updateProfile('bloodPressure', { systolic, diastolic }, true, record),
        pulse && $ps.updateProfile('pulseRate', Number(pulse), true, record),
      ]);
    const explain = () => Promise.reject(this.texts.onlyHere);
    // The last element of the list is a function. The application calls it after it has stored the entry.
    return [...items, (record) => addVitals(record).catch(explain)];
  }

  entries() {
    const items = this.protocol.clientItems ?? [];
    return items.filter(({ type }) => type === 'data').reverse();
  }

  last() {
    return this.entries()[0];
  }

  state() {
    const { systolic, diastolic } = this.last();
    if (systolic >= 135 || diastolic >= 85) return 'high';
    return systolic < 100 ? 'low' : 'good';
  }

  advice() {
    return this.texts[this.state()];
  }

  /** Returns the points of a curve with the 20 latest systolic values, from the oldest to the newest. */
  line() {
    const values = this.entries()
      .slice(0, 20)
      .map(({ systolic }) => Number(systolic))
      .reverse();
    if (values.length < 2) return '';
    const step = 300 / (values.length - 1);
    return values.map((value, index) => `${index * step},${80 - ((value - 80) / 120) * 80}`).join(' ');
  }
};
