import { setWriteCarrier } from '../api';
import { isOnlineTill } from '../onlineTill';
import { readAllAgain } from '../readAgain';
import { leaveToPage, readFromPage } from '../renewal/pageStorage';
import { locationShown } from '../shownLocation';
import { isWebEdition } from '../webSession';
import { createAttempts } from './attempts';
import { newIdempotencyKey } from './callerId';

const KEY = 'tavlin_attempts';

/** All that is sent from this page; see `useSubmit`. */
export const attempts = createAttempts({
  storage: {
    read: () => readFromPage(KEY),
    write: text => leaveToPage(KEY, text),
  },
  now: Date.now,
  newId: newIdempotencyKey,
  // The cloud sends its first answer again as it was.
  marksRepeats: () => !isOnlineTill() && !isWebEdition(),
  location: locationShown,
  readAllAgain,
});

setWriteCarrier(attempts.carry);
