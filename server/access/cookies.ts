import type { Request } from 'express';

const COOKIE_SECONDS = 400 * 24 * 60 * 60;

/** The token that a device was given under this name. */
export function tokenInCookie(req: Request, wanted: string): string | null {
  const cookies = (req.get('cookie') ?? '').split(';').map(cookie => {
    const [name, ...value] = cookie.split('=');
    return { name: name!.trim(), value: value.join('=').trim() };
  });
  const token = cookies.find(({ name }) => name === wanted)?.value ?? '';
  return /^[0-9a-f]{64}$/.test(token) ? token : null;
}

/** Not `Secure`: the shop's network speaks plain HTTP. */
export const lastingCookie = (name: string, token: string): string =>
  `${name}=${token}; Max-Age=${COOKIE_SECONDS}; Path=/; HttpOnly; SameSite=Lax`;
