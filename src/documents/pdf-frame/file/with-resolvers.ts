/** The PDF reader takes it for granted; phones have it since 2024. */
(Promise as { withResolvers?: () => object }).withResolvers ??= () => {
  const parts = {};
  const promise = new Promise((resolve, reject) => Object.assign(parts, { resolve, reject }));
  return Object.assign(parts, { promise });
};
