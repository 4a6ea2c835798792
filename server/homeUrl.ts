import { existsSync } from 'node:fs';
import { networkInterfaces } from 'node:os';
import { localAddress, type ServerSettings } from './settings';

/** To containers and virtual machines, and private networks over the internet: no phone gets in there. */
const closed =
  /^(br-|bridge|cni|docker|lx[cd]br|podman|ppp|tailscale|tap|u?tun|veth|vboxnet|virbr|vmnet|wg|zt)|virtualbox|vmware/i;

/** A container knows only its own address, which leads nowhere from outside of the machine. */
const isInContainer = (): boolean => ['/.dockerenv', '/run/.containerenv'].some((mark) => existsSync(mark));

/** As routers of homes give them first; then what else there is. */
const networks = ['192.168.', '10.', '172.', ''];

/** Where the other devices of a home find a server that listens to them, and that no proxy or address makes public. */
export function homeUrl(
  { host, port, siteUrl, trustProxy }: Pick<ServerSettings, 'host' | 'port' | 'siteUrl' | 'trustProxy'>,
  interfaces?: ReturnType<typeof networkInterfaces>,
): string | null {
  const isPublic = trustProxy.length > 0 || siteUrl !== localAddress(host, port);
  if (isPublic || port === 0 || (host !== '0.0.0.0' && host !== '::')) return null;
  const addresses = Object.entries(interfaces ?? (isInContainer() ? {} : networkInterfaces()))
    .flatMap(([name, found = []]) => (closed.test(name) ? [] : found))
    .filter(
      ({ family, internal, address }) => family === 'IPv4' && !internal && !address.startsWith('169.254.'),
    )
    .map(({ address }) => address);
  const rank = (address: string) => networks.findIndex((network) => address.startsWith(network));
  const [likeliest] = addresses.toSorted((a, b) => rank(a) - rank(b));
  return likeliest ? localAddress(likeliest, port) : null;
}
