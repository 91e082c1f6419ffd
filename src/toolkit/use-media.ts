import { onUnmounted, type Ref, ref } from 'vue';

/** Whether the page fits a media query, followed as long as the component stands. */
export function useMedia(media: MediaQueryList): Readonly<Ref<boolean>> {
  const fits = ref(media.matches);
  const onChange = () => {
    fits.value = media.matches;
  };
  media.addEventListener('change', onChange);
  onUnmounted(() => media.removeEventListener('change', onChange));
  return fits;
}
