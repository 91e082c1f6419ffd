/** Page with the doctor's side of a call. */
export const doctorPage = `<!doctype html>
<html lang="en">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>The doctor’s side of a call</title>
<link rel="icon" href="data:,">
<style>
  body { margin: 0; min-height: 100vh; background: #10242b; color: #fff; font: 1rem/1.5 system-ui, sans-serif }
  #patient { position: fixed; inset: 0; width: 100%; height: 100%; object-fit: contain }
  #own { position: fixed; right: 16px; top: 16px; width: 22%; border-radius: 10px }
  footer { position: fixed; inset: auto 0 0; display: flex; gap: 16px; align-items: center; padding: 16px; background: #0008 }
  h1 { flex: 1; margin: 0; font-size: 1rem }
  button { padding: .7rem 1.2rem; border: 0; border-radius: 10px; background: #c8281c; color: #fff; font: inherit; font-weight: 600 }
</style>
<video id="patient" autoplay playsinline></video>
<video id="own" autoplay playsinline muted></video>
<footer><h1>The doctor’s side: <span id="state" role="status">waiting</span></h1><button id="leave" type="button">End the call</button></footer>
<script src="/m/js/doctor-call.js"></script>
</html>
`;
