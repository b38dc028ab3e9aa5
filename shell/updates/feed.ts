import { createHash } from 'node:crypto';
import { createReadStream, createWriteStream } from 'node:fs';
import { mkdir, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { pipeline } from 'node:stream/promises';

/** `latest.json` of a feed. `file` is the installer, beside it. */
export type Release = { version: string; file: string; sha512: string };
export type Download = { version: string; path: string; sha512: string };

/** The feed's installer when it is newer than `version`, once it lies whole in `folder`. */
export async function downloadUpdate(
  feed: string,
  version: string,
  folder: string,
): Promise<Download | null> {
  const release = (await (await get(new URL('latest.json', `${feed}/`), 60_000)).json()) as Release;
  if (!/^\d+\.\d+\.\d+$/.test(release.version)) throw new Error('the feed names no version');
  if (release.version.localeCompare(version, 'en', { numeric: true }) <= 0) return null;

  const download = {
    version: release.version,
    sha512: release.sha512,
    path: join(folder, `${release.version}.exe`),
  };
  if (await isIntact(download)) return download;
  await rm(folder, { recursive: true, force: true });
  await mkdir(folder, { recursive: true });
  const { body } = await get(new URL(release.file, `${feed}/`), 2 * 3_600_000);
  await pipeline(body as unknown as AsyncIterable<Uint8Array>, createWriteStream(download.path));
  if (await isIntact(download)) return download;
  await rm(download.path);
  throw new Error(`the installer of ${release.version} does not have its checksum`);
}

export async function isIntact({ path, sha512 }: Download): Promise<boolean> {
  try {
    const hash = createHash('sha512');
    for await (const part of createReadStream(path)) hash.update(part);
    return hash.digest('base64') === sha512;
  } catch {
    return false;
  }
}

/** Whoever could change the checksum on its way could run anything on the till. */
const isSafeFeed = (url: string): boolean =>
  URL.canParse(url) && (new URL(url).protocol === 'https:' || new URL(url).hostname === '127.0.0.1');

async function get(url: URL, withinMs: number): Promise<Response> {
  if (!isSafeFeed(url.href)) throw new Error(`${url.origin} is not encrypted`);
  const answer = await fetch(url, { signal: AbortSignal.timeout(withinMs) });
  if (!answer.ok || !isSafeFeed(answer.url)) throw new Error(`${answer.url} answered ${answer.status}`);
  return answer;
}
