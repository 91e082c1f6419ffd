// Polyfills for functions that the PDF reader needs. iPhones have had them only since 2024.

(Promise as { withResolvers?: () => object }).withResolvers ??= () => {
  const parts = {};
  const promise = new Promise((resolve, reject) => Object.assign(parts, { resolve, reject }));
  return Object.assign(parts, { promise });
};

// Without this function, a page loses all text in embedded fonts and everything that follows.
(ArrayBuffer.prototype as { transferToFixedLength?: (length: number) => ArrayBuffer }).transferToFixedLength ??=
  function (this: ArrayBuffer, length) {
    return this.slice(0, length);
  };
