/** Thumbnails from pictures. A drawing stands in until the picture has come, and stays when it never does. */
import { makeElement } from '#elements/makeElement';
import { isPictureLoaded, markPictureLoaded } from '#paint/pictureFetch';
import { retryImageLater } from './imageRetries';
import { whenVisible } from './whenVisible';

/** Calls `load` at once for pictures that the browser has at hand, else when the element is first seen. */
export function loadWhenSeen(element: Element, urls: readonly string[], load: () => void): void {
  if (urls.every(isPictureLoaded)) load();
  else whenVisible(element, load);
}

export function pictureArt(type: string, url: string, wrap: (image: HTMLImageElement) => readonly Element[]) {
  const image = makeElement('img', { alt: '', decoding: 'async', draggable: false });
  const art = makeElement('span', { class: `look-pic look-pic-${type}` }, ...wrap(image));
  const show = () => {
    markPictureLoaded(url);
    art.classList.add('loaded');
  };
  const load = () => {
    image.src = url;
    if (image.complete && image.naturalWidth > 0) show();
  };
  image.addEventListener('load', show);
  image.addEventListener('error', () =>
    retryImageLater(image, () => {
      image.removeAttribute('src');
      load();
    }),
  );
  loadWhenSeen(art, [url], load);
  return art;
}
