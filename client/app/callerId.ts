/** 32 hexadecimal digits. `crypto.randomUUID` would be missing on tablets, which open the till over plain HTTP. */
export function randomHex(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  return Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('');
}

/** The id under which a screen sends one confirmed action, so that the server books a repeated request once. */
export const newIdempotencyKey = (): string => `k_${randomHex()}`;
