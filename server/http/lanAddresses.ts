import { type NetworkInterfaceInfo, networkInterfaces } from 'node:os';

/** Adapters of virtual machines and VPNs: no tablet reaches their addresses. */
const VIRTUAL_IFACE_RE =
  /vethernet|virtualbox|vmware|hyper-?v|vmnet|wsl|docker|bluetooth|npcap|tap-|zerotier|tailscale|loopback|radmin/i;

type Interfaces = NodeJS.Dict<Pick<NetworkInterfaceInfo, 'address' | 'family' | 'internal'>[]>;

/** Whether a connection with this address at its other end comes from this machine. */
export const isThisMachine = (remoteAddress = ''): boolean =>
  ['127.0.0.1', '::1'].includes(remoteAddress.replace(/^::ffff:/, ''));

/** This machine's addresses on the shop's network, the most reachable first. */
export function lanAddresses(interfaces: Interfaces = networkInterfaces()): string[] {
  return Object.entries(interfaces)
    .flatMap(([name, addresses = []]) => addresses.map(address => ({ name, ...address })))
    .filter(
      ({ family, internal, address }) => family === 'IPv4' && !internal && !address.startsWith('169.254.'),
    )
    .map(({ name, address }) => ({ address, score: addressScore(name, address) }))
    .sort((a, b) => b.score - a.score)
    .map(({ address }) => address);
}

function addressScore(interfaceName: string, address: string): number {
  const virtual = VIRTUAL_IFACE_RE.test(interfaceName) ? -100 : 0;
  // What virtual machines share with their host by default.
  if (address.startsWith('192.168.56.')) return virtual - 40;
  if (address.startsWith('192.168.')) return virtual + 30;
  if (address.startsWith('10.')) return virtual + 20;
  if (/^172\.(1[6-9]|2\d|3[01])\./.test(address)) return virtual + 10;
  return virtual;
}

/** Where the shop's devices open a page of this server. */
export function lanUrls(path: string): { port: number; addresses: string[]; urls: string[] } {
  const port = Number(process.env.ACTUAL_PORT || process.env.PORT || 3000);
  const addresses = lanAddresses();
  return { port, addresses, urls: addresses.map(address => `http://${address}:${port}${path}`) };
}
