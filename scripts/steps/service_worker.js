// Keeps the app's own files in the browser, so that it starts without a network as it does on a phone. Languages and
// the emoji font are kept once they have been used. The build puts `BUILD` in front: `{name, files, keptOnceUsed,
// compiledLate}`.

const CACHE_PREFIX = 'app files ';
const CACHE = CACHE_PREFIX + BUILD.name;
const PAGE = '/index.html';

/** The chat server may have the same address as the app. Its own pages, such as those of a sign-on, are left alone. */
const SERVER_PATH = /\/(api|plugins|oauth|login\/sso)\//;

/** How long a start waits for a newer page. */
const PATIENCE_MS = 2000;

addEventListener('install', (event) => event.waitUntil(keepFiles()));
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
    event.respondWith(newestPage(request));
  } else if (BUILD.files.includes(pathname)) {
    event.respondWith(kept(pathname).then((file) => file ?? fetch(request)));
  } else if (BUILD.keptOnceUsed.includes(pathname)) {
    event.respondWith(kept(pathname).then((file) => file ?? fetchAndKeep(request)));
  }
});

async function keepFiles() {
  const cache = await caches.open(CACHE);
  await cache.addAll(BUILD.files);
  await Promise.all(BUILD.keptOnceUsed.map((path) => keepIfUsed(cache, path)));
  await skipWaiting();
}

/**
 * The first page of a build fetches its language before this worker runs. The browser's own cache still has that file.
 */
async function keepIfUsed(cache, path) {
  const file = await fetch(path, {mode: 'same-origin', cache: 'only-if-cached'}).catch(() => undefined);
  if (file?.ok) {
    await cache.put(path, file);
  }
}

async function fetchAndKeep(request) {
  const file = await fetch(request);
  if (file.ok) {
    const cache = await caches.open(CACHE);
    await cache.put(request, file.clone());
  }
  return file;
}

async function takeOver() {
  const older = (await caches.keys()).filter((name) => name.startsWith(CACHE_PREFIX) && name !== CACHE);
  await Promise.all(older.map((name) => caches.delete(name)));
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

async function newestPage(request) {
  const fetching = fetch(request);
  const patienceEnds = new Promise((resolve) => setTimeout(resolve, PATIENCE_MS));
  const fetched = await Promise.race([fetching, patienceEnds]).catch(() => undefined);
  // A gateway answers with 502 for a server that is down.
  return fetched && fetched.status < 500 ? fetched : ((await kept(PAGE)) ?? fetching);
}

function kept(path) {
  return caches.match(path, {cacheName: CACHE, ignoreVary: true});
}
