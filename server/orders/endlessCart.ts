import type { RequestHandler } from 'express';
import { isFromNetwork } from '../access/network';
import { readFields, readList } from '../http/body';
import { refuseEndlessBill } from './openBill';

/**
 * Whatever a device of the shop's network books or holds ends where a bill does. It is counted with all that is sent
 * beside its lines, and before anything is priced.
 */
export const refuseEndlessCart: RequestHandler = (req, _res, next) => {
  const sent = readFields(req.body);
  if (isFromNetwork(req)) refuseEndlessBill(null, [...readList(sent.items), ...readList(sent.cart)], sent);
  next();
};
