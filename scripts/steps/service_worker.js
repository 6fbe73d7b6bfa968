// Keeps the app's own files in the browser, so that it starts without a network as it does on a phone. A new release is
// shown from the first start on that finds all of its files here; until then, the one before it is. Languages, pictures
// and the emoji font are kept once they have been used. The build puts `BUILD` in front: `{name, page, files,
// keptOnceUsed, compiledLate}`, where `files` has the length of each.

const CACHE_PREFIX = 'app files ';
const CACHE = CACHE_PREFIX + BUILD.name;
const PAGE = '/index.html';

/** The chat server may have the same address as the app. Its own pages, such as those of a sign-on, are left alone. */
const SERVER_PATH = /\/(api|plugins|oauth|login\/sso|signup_user_complete)\//;

/** How long a start waits for the server, which may have another page to show. */
const PATIENCE_MS = 2000;

addEventListener('install', (event) => event.waitUntil(keepRelease()));
addEventListener('activate', (event) => event.waitUntil(takeOver()));
addEventListener('fetch', (event) => {
  const {request} = event;
  const {origin, pathname} = new URL(request.url);
  if (origin !== location.origin && request.destination === 'image') {
    // Pictures from other hosts must not stay in the browser's cache after the session.
    event.respondWith(fetch(request, {cache: 'no-store'}));
    return;
  }
  if (origin !== location.origin || request.method !== 'GET' || SERVER_PATH.test(pathname)) {
    return;
  }
  if (request.mode === 'navigate') {
    event.respondWith(findPage(request));
    event.waitUntil(dropOlderReleases(event.resultingClientId));
  } else {
    event.respondWith(findFile(event, pathname));
  }
});

async function keepRelease() {
  const cache = await caches.open(CACHE);
  const demanded = Object.keys(BUILD.files).filter((path) => !BUILD.keptOnceUsed.includes(path));
  const before = await namesOfKeptFiles();
  try {
    await Promise.all([
      keepPage(cache),
      ...demanded.map((path) => keepFile(cache, path)),
      // These files may fail: the app starts without them, and some hosts make pictures smaller.
      ...BUILD.keptOnceUsed.map((path) => keepIfUsed(cache, path, before).catch(() => undefined)),
    ]);
  } catch (error) {
    // The app needs the room on a full device. The browser tries again with the next start.
    await caches.delete(CACHE);
    throw error;
  }
  await skipWaiting();
}

async function namesOfKeptFiles() {
  const stores = await Promise.all((await caches.keys()).map((name) => caches.open(name)));
  const requests = (await Promise.all(stores.map((store) => store.keys()))).flat();
  return new Set(requests.map(({url}) => withoutHash(new URL(url).pathname)));
}

function withoutHash(path) {
  return path.replace(/[0-9a-f]{32}/, '');
}

/**
 * Keeps this release's page, with the server's headers. Only these are taken from the server: while a release is being
 * copied, it may still have the earlier page.
 */
async function keepPage(cache) {
  const answer = await fetch(PAGE, {cache: 'reload'});
  if (!answer.ok) {
    throw new Error(`The server answers ${answer.status} for the page`);
  }
  await cache.put(PAGE, new Response(BUILD.page, answer));
}

/** Takes the file from an older release, the browser's own cache or the server: from the first that has it whole. */
async function keepFile(cache, path) {
  if (await kept(path)) {
    // An installation that ended with the browser has stored this file. The next one goes on from there, or none might
    // ever end.
    return;
  }
  const older = await caches.match(path, {ignoreVary: true});
  const isKept =
    (older && (await keepIfWhole(cache, path, older))) ||
    (await keepIfWhole(cache, path, await fetch(path))) ||
    (await keepIfWhole(cache, path, await fetch(path, {cache: 'reload'})));
  if (!isKept) {
    throw new Error(`The server does not have all of ${path}`);
  }
}

/**
 * The first page of all fetches its language before this worker runs. The browser's own cache still has that file.
 */
async function keepIfUsed(cache, path, before) {
  if (before.has(withoutHash(path))) {
    await keepFile(cache, path);
  } else {
    await keepIfWhole(cache, path, await fetch(path, {mode: 'same-origin', cache: 'only-if-cached'}));
  }
}

/**
 * Keeps the file if it is whole, and tells whether it was. Many servers answer with the page for a file that is not
 * there yet, and with half a file while it is being copied.
 */
async function keepIfWhole(cache, path, file) {
  const {size} = await file.clone().blob();
  const isWhole = size === BUILD.files[path];
  if (isWhole) {
    await cache.put(path, file);
  }
  return isWhole;
}

async function takeOver() {
  await clients.claim();
  await dropCompiledCode();
}

/**
 * The browser compiles all files that are stored during the installation. Storing some again drops their compiled code.
 */
async function dropCompiledCode() {
  const cache = await caches.open(CACHE);
  for (const path of BUILD.compiledLate) {
    const file = await kept(path);
    await cache.put(path, new Response(await file.arrayBuffer(), file));
  }
}

/**
 * Shows the kept page, whose files are all here. The server is asked because it may demand a login first, have
 * something else than the app at this address, or send other headers by now.
 */
async function findPage(request) {
  const fetching = fetch(request);
  const patienceEnds = new Promise((resolve) => setTimeout(resolve, PATIENCE_MS));
  // The line can die after the headers, so the wait is for the whole page.
  const judged = await Promise.race([fetching.then(judge), patienceEnds]).catch(() => undefined);
  const page = await kept(PAGE);
  if (!page || judged?.isOther) {
    return fetching;
  }
  return judged?.answer.ok ? new Response(page.body, judged.answer) : page;
}

async function judge(answer) {
  // With a status from 404 on, the host is at fault, or a release is being copied. With a lower one, it may ask for a
  // login or lead to one.
  return {answer, isOther: answer.status < 404 && !(await isApp(answer))};
}

/** The page of every release names its worker. */
async function isApp(answer) {
  const isPage = answer.headers.get('content-type')?.startsWith('text/html');
  return isPage && (await answer.clone().text()).includes('service-worker');
}

async function findFile(event, path) {
  const isOfThisRelease = path in BUILD.files;
  // A page of an older release may still be open.
  const file = await (isOfThisRelease ? kept(path) : caches.match(path, {ignoreVary: true}));
  if (file) {
    return file;
  }
  // The browser's own cache may hold another page in the place of the file, such as a proxy's.
  const fetched = await fetch(event.request, isOfThisRelease ? {cache: 'reload'} : {});
  if (isOfThisRelease) {
    const copy = fetched.clone();
    event.waitUntil(caches.open(CACHE).then((cache) => keepIfWhole(cache, path, copy)));
  }
  return fetched;
}

function kept(path) {
  return caches.match(path, {cacheName: CACHE, ignoreVary: true});
}

/** Once the page that was asked for is the only one open, nobody needs the files of older releases any more. */
async function dropOlderReleases(pageId) {
  // This waits until the page has taken the place of the one before it.
  await clients.get(pageId);
  const open = await clients.matchAll({includeUncontrolled: true});
  // The page itself may be missing in the list for a moment.
  if (open.every(({id}) => id === pageId)) {
    const names = (await caches.keys()).filter((name) => name.startsWith(CACHE_PREFIX));
    await Promise.all(names.slice(0, names.indexOf(CACHE)).map((name) => caches.delete(name)));
  }
}
