import { retryFailedPictures } from 'bolm-ui/picture';
import { getState, subscribeStore } from '@/store/state';

const isLost = (picture: HTMLImageElement) =>
  picture.src !== '' && picture.complete && picture.naturalWidth === 0;

/** Reloads pictures that failed during a disconnect. The browser doesn't do this by itself. */
export function reloadPicturesOnReconnect(): void {
  let wasLive = false;
  subscribeStore(() => {
    const live = getState().conn === 'live';
    if (live && !wasLive) {
      for (const picture of document.images) if (isLost(picture)) picture.setAttribute('src', picture.src);
      retryFailedPictures();
    }
    wasLive = live;
  });
}
