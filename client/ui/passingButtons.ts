import { elementAt, isPressing, shieldPlace } from './doubleTap';

/*
 * Notices come and go by themselves, and move when a payment opens. So a finger that aims at a notice's button may meet
 * what lies under it, and one that aims at the page may meet a notice. The place of a button that has just gone or come
 * takes no press for a moment.
 */

/** For the place of a button that has gone, in milliseconds. */
const GONE = 400;
/** The same where a dialog has its answers now, in milliseconds: the hand may come from the other end of the screen. */
const ANSWERS = 1000;
/** Who presses later has seen the new button, in milliseconds. */
const UNSEEN = 250;

const notices = globalThis.document?.getElementsByClassName('tv-notice');
let places = new Map<Element, DOMRect>();
let willLook = false;
let hasDialog = false;

if (notices) {
  const changes = new MutationObserver(() => {
    if (willLook || notices.length + places.size === 0) return;
    willLook = true;
    requestAnimationFrame(look);
  });
  changes.observe(document, { subtree: true, childList: true, attributes: true });
}

function look(): void {
  if (isPressing()) return void requestAnimationFrame(look);
  willLook = false;
  const before = places;
  const hadDialog = hasDialog;
  places = placesOfButtons();
  hasDialog = document.querySelector('.tv-overlay') !== null;
  const unlike = (some: typeof places, others: typeof places) =>
    [...some].filter(([button, place]) => !isSame(place, others.get(button))).map(([, place]) => place);
  for (const place of unlike(places, before)) shieldPlace(place, UNSEEN);
  if (hasDialog && !hadDialog) return; // whoever has opened a dialog aims at what is in it
  for (const place of unlike(before, places)) {
    shieldPlace(place, whatLiesIn(place)?.closest('.tv-buttons') ? ANSWERS : GONE);
  }
}

const placesOfButtons = () =>
  new Map(
    [...(notices ?? [])]
      .flatMap(notice => [...notice.getElementsByTagName('button')])
      .map(button => [button, button.getBoundingClientRect()] as const)
      .filter(([button, place]) => button.contains(whatLiesIn(place))),
  );

const whatLiesIn = ({ left, top, width, height }: DOMRect) => elementAt(left + width / 2, top + height / 2);

const isSame = (place: DOMRect, other?: DOMRect) => place.left === other?.left && place.top === other.top;
