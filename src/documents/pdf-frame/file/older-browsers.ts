// Polyfills for functions that the PDF reader needs. iPhones have had them only since 2024.

(Promise as { withResolvers?: () => object }).withResolvers ??= () => {
  const parts = {};
  const promise = new Promise((resolve, reject) => Object.assign(parts, { resolve, reject }));
  return Object.assign(parts, { promise });
};

// Without this function, the PDF reader draws no text in embedded fonts, and nothing that comes after such text on the
// page.
(ArrayBuffer.prototype as { transferToFixedLength?: (length: number) => ArrayBuffer }).transferToFixedLength ??=
  function (this: ArrayBuffer, length) {
    return this.slice(0, length);
  };
