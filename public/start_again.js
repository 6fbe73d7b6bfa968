// Without any one of its first scripts the app never starts. So the page loads once more when one was lost on the way,
// and says so when that does not help. In the page these scripts have `defer`, as can those that a browser's extension
// adds; the app tells of those that it asks for.
addEventListener('error', ({target}) => target.defer && target.src.startsWith(origin) && startAgain(), true);
addEventListener('scriptlost', startAgain);

async function startAgain() {
  const splash = document.getElementById('splash');
  // The app has started.
  if (splash.inert) {
    return;
  }
  const [{type}] = performance.getEntriesByType('navigation');
  // While the server is gone, this page can say more than the browser's own, which would take its place.
  const answer = type === 'reload' ? undefined : await fetch(location).catch(() => undefined);
  if (answer?.ok) {
    location.reload();
    return;
  }
  splash.querySelector('p').textContent = 'Part of Tavrinelle could not be loaded.';
  splash.classList.add('stuck');
}
