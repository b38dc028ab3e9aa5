type ShellInfo = { kind?: string; platform?: string };

/** The program around the page: the desktop shell's online flavour, or the Android host. */
type Shells = { tavlinShell?: ShellInfo; TavlinShell?: { info?: () => string } };

/** Whether this page is the cashier that sells straight into the cloud, without a server in the shop. */
export function isOnlineTill(): boolean {
  const { tavlinShell, TavlinShell } = globalThis as Shells;
  if (tavlinShell?.kind === 'online-till') return true;
  try {
    const info: ShellInfo = JSON.parse(TavlinShell?.info?.() ?? '{}');
    return info.kind === 'online-till';
  } catch {
    return false;
  }
}
