import {
  type ActiveProfileReply,
  DEVICE_PROFILE_FLAG_DEFAULT,
  DEVICE_PROFILE_FLAGS,
  DEVICE_PROFILE_VIEWS,
  type DeviceProfile,
  type DeviceProfileFlag,
} from '../../../shared/deviceProfiles';
import { recordOf } from '../../../shared/recordOf';
import { api } from '../api';
import { createLoadedStore } from '../reading/loadedStore';
import { useStore } from '../store';
import { readDevice, writeDevice } from './device';

/** What the shop's owner fixed for this device. */
type DeviceProfilePolicy = Record<DeviceProfileFlag, boolean> & {
  id: string;
  name: string;
  /** The product panel's view; empty leaves it to the cashier. */
  menu_view: (typeof DEVICE_PROFILE_VIEWS)[number];
};

function policyOf(row: Partial<DeviceProfile>): DeviceProfilePolicy {
  const isOn = (flag: DeviceProfileFlag) =>
    Boolean(flag in row ? row[flag] : DEVICE_PROFILE_FLAG_DEFAULT[flag]);
  return {
    ...recordOf(DEVICE_PROFILE_FLAGS, isOn),
    id: row.id ?? '',
    name: row.name ?? '',
    menu_view: DEVICE_PROFILE_VIEWS.find(view => view === row.menu_view) ?? '',
  };
}

/** Without a profile everything shows and nothing is locked. */
const DEFAULT_DEVICE_POLICY: DeviceProfilePolicy = policyOf({});

function toDeviceProfilePolicy(row: DeviceProfile | null | undefined): DeviceProfilePolicy | null {
  return row?.id ? policyOf(row) : null;
}

const PICKED = 'tavlin_device_profile';

/** The profile that this device picked for itself; empty follows the shop's default. */
export const deviceProfileId = (): string => readDevice(PICKED) ?? '';

export function setDeviceProfileId(id: string): void {
  writeDevice(PICKED, id || null);
  reloadDeviceProfile();
}

const activeProfile = createLoadedStore<{ profile: DeviceProfilePolicy | null }>(async () => {
  const picked = deviceProfileId();
  const query = picked && `?id=${encodeURIComponent(picked)}`;
  const reply = await api.get<ActiveProfileReply | undefined>(`/api/device-profiles/active${query}`);
  if (reply.ok) return { profile: toDeviceProfilePolicy(reply.data?.profile) };
  // A tablet is refused: profiles are for the shop's own tills.
  return reply.status >= 400 && reply.status < 500 ? { profile: null } : undefined;
});

export const reloadDeviceProfile = (): Promise<void> => activeProfile.reload();

export function useDeviceProfile() {
  const { value } = useStore(activeProfile);
  const profile = value?.profile ?? null;
  return { policy: profile ?? DEFAULT_DEVICE_POLICY, profile, loaded: value !== undefined };
}
