import { httpError } from '../../../../server/http/errors';
import { areaRouter } from '../../../../server/http/router';
import type { Location } from '../../../../shared/web/locations';
import { db } from '../../database/handle';

/**
 * No new sale in a suspended branch. Open bills there can still be settled, and what a till sold without the internet
 * is still booked: a replay does not pass here.
 */
export const onlyBranchesSell = areaRouter().post('/orders', async (req, _res, next) => {
  const here = await db.get<Pick<Location, 'status'>>(
    'SELECT status FROM branches WHERE id = ?',
    req.caller.branch,
  );
  if (here?.status === 'suspended')
    throw httpError(409, 'هذا الفرع موقوف. يمكن للمالك إعادة تفعيله من صفحة المواقع.', 'branch_suspended');
  next();
});
