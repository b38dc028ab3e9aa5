/** Whether the till serves waiters' tablets, kitchen screens and paired tills on the shop's network. */
export const HOSTS_LAN = process.env.MOBILE_LAN_HOST !== '0';

export const BIND_ADDRESS = process.env.MOBILE_HOST || (HOSTS_LAN ? '0.0.0.0' : '127.0.0.1');
