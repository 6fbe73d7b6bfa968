// Without any one of its first scripts the app never starts. So the page loads once more when one was lost on the way,
// and says so when that does not help. In the page these scripts have `defer`, as can those that a browser's extension
// adds; the app tells of those that it asks for. If a page came in place of one, the browser refuses or cannot read it.
addEventListener('error', (event) => lostScriptOf(event).startsWith(origin) && startAgain(), true);
addEventListener('scriptlost', startAgain);

function lostScriptOf({target, error, filename}) {
  return (error instanceof SyntaxError ? filename : target.defer && target.src) || '';
}

const splash = document.getElementById('splash');
splash.querySelector('a').addEventListener('click', async (event) => {
  event.preventDefault();
  await loadAgain();
});

let isStartingAgain = false;

async function startAgain() {
  // The app has started, or another script was lost before.
  if (splash.inert || isStartingAgain) {
    return;
  }
  isStartingAgain = true;
  const [{type}] = performance.getEntriesByType('navigation');
  // While the server is gone, this page can say more than the browser's own, which would take its place.
  const answer = type === 'reload' ? undefined : await fetch(location).catch(() => undefined);
  if (answer?.ok) {
    await loadAgain();
    return;
  }
  splash.querySelector('p').textContent = 'Part of Tavrinelle could not be loaded.';
  splash.classList.add('stuck');
}

async function loadAgain() {
  const loaded = performance.getEntriesByType('resource').map(({name}) => name);
  const asked = [...Array.from(document.scripts, ({src}) => src), ...loaded];
  const code = new Set(asked.filter((url) => url.startsWith(origin) && url.endsWith('.js')));
  await Promise.allSettled([...code].map(replacePage));
  location.reload();
}

/** A page that came in place of a script can stay in the browser's cache, and a reload would take it from there. */
async function replacePage(url) {
  // The cache answers at once. A script that is still on its way may never come, and must not hold up the reload.
  const file = await fetch(url, {cache: 'force-cache', signal: AbortSignal.timeout(5000)});
  if (file.headers.get('content-type')?.startsWith('text/html')) {
    await (await fetch(url, {cache: 'reload'})).blob();
  }
}
