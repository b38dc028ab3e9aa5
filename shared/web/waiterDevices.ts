/** A waiter's tablet that reaches the business over the internet. */
export type LinkedTablet = {
  id: string;
  name: string;
  status: 'active' | 'unlinked';
  last_seen: string | null;
};

export type LinkedTablets = {
  /** Whether this business can link tablets at all. */
  available: boolean;
  /** Whether the owner has turned waiter access on. */
  enabled: boolean;
  devices: LinkedTablet[];
};

export type PairingLink = { url: string; expires_at: string };

export const MOST_LINKED_TABLETS = 30;
