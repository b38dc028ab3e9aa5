/** What the link in the recovery e-mail carries after its #; a link that no longer works names an error. */
export function readRecoveryLink(): { token: string; error: string } {
  const link = new URLSearchParams(location.hash.replace(/^#/, ''));
  const error = link.get('error_code') || link.get('error') || '';
  return { token: error ? '' : (link.get('access_token') ?? ''), error };
}
