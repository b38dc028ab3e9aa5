/** How the ingredients' share of the sales reads: up to 35% is sound, over 45% eats the profit. */
export const foodCostTone = (percent: number) => (percent <= 35 ? 'ok' : percent <= 45 ? 'warn' : 'bad');
