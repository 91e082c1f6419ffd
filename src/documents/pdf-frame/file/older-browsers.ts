// What the PDF reader takes for granted, and phones have since 2024 only.

(Promise as { withResolvers?: () => object }).withResolvers ??= () => {
  const parts = {};
  const promise = new Promise((resolve, reject) => Object.assign(parts, { resolve, reject }));
  return Object.assign(parts, { promise });
};

// Without it a page loses all that stands in a font of its own, and what follows.
(ArrayBuffer.prototype as { transferToFixedLength?: (length: number) => ArrayBuffer }).transferToFixedLength ??=
  function (this: ArrayBuffer, length) {
    return this.slice(0, length);
  };
