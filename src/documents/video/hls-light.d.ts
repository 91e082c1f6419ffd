/** Types for the light build of the video library, which comes without types. This build lacks subtitles and protected
 *  streams. */
declare module 'hls.js/light' {
  export { default } from 'hls.js';
}
