import { expect, test } from 'vitest';
import { lanAddresses } from './lanAddresses';

test('the address that tablets can reach comes first, those of virtual adapters last', () => {
  const adapter = (address: string) => [{ address, family: 'IPv4' as const, internal: false }];
  const addresses = lanAddresses({
    'VirtualBox Host-Only': adapter('192.168.56.1'),
    'vEthernet (WSL)': adapter('172.20.0.1'),
    Ethernet: adapter('10.0.0.5'),
    'Wi-Fi': [...adapter('192.168.1.20'), { address: 'fe80::1', family: 'IPv6', internal: false }],
    'Ethernet 2': adapter('169.254.10.2'),
    lo: [{ address: '127.0.0.1', family: 'IPv4', internal: true }],
  });
  expect(addresses).toEqual(['192.168.1.20', '10.0.0.5', '172.20.0.1', '192.168.56.1']);
});
