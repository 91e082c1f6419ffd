/** The small build, which leaves out subtitles and protected streams, comes without types of its own. */
declare module 'hls.js/light' {
  export { default } from 'hls.js';
}
