import { numberOf, r3 } from './fils';

/** Shares an amount out in the proportion of the weights. The parts are whole fils and add up to the amount. */
export function shareOut(amount: number, weights: number[]): number[] {
  const whole = weights.reduce((sum, weight) => sum + numberOf(weight), 0);
  let weighed = 0;
  let given = 0;
  return weights.map((weight, n) => {
    weighed += numberOf(weight);
    const upToHere = n === weights.length - 1 ? amount : whole > 0 ? r3((amount * weighed) / whole) : 0;
    const part = r3(upToHere - given);
    given = upToHere;
    return part;
  });
}
