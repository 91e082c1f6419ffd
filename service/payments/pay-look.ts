/** How the pages of providers look beyond the usual. */
export const PAY_LOOK = `<style>
  .amount { font-size: 2rem; font-weight: 700; margin: 0 0 1.5rem }
  label { display: block; margin: 0 0 1rem }
  input { display: block; box-sizing: border-box; width: 100%; min-height: 3rem; margin-top: .35rem; padding: 0 .9rem; border: 1px solid #7c7c82; border-radius: 12px; font: inherit }
  button { display: block; width: 100%; min-height: 3rem; margin: 0 0 .75rem; border: 0; border-radius: 12px; background: var(--soft); color: inherit; font: inherit; font-weight: 600; cursor: pointer }
  button[value=success] { background: #0a6bda; color: #fff }
</style>`;
