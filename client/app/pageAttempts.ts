import { setWriteCarrier } from './api';
import { createAttempts } from './attempts';
import { newIdempotencyKey } from './callerId';
import { isOnlineTill } from './onlineTill';
import { leaveToPage, readFromPage } from './pageStorage';
import { readAllAgain } from './readAgain';
import { locationShown } from './shownLocation';
import { isWebEdition } from './webSession';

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
