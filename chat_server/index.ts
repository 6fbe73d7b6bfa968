/*
 * Starts the program from the command line in one of two ways. With a server URL in the settings,
 * it runs a proxy in front of that server; without one, it runs the practice server and lists who
 * can sign in. Both ways return the address to open, which main prints last.
 */
import {MINUTE} from '@/constants/durations';

import {startProxy} from './real_server';
import {PEOPLE} from './seed/people';
import {startChatServer} from './server';
import {readSettings, type Settings} from './settings';
import {PASSWORD} from './state/user';

main().catch((error: NodeJS.ErrnoException & {port?: number}) => {
  // EACCES is what listening gives for a port that this user may not open.
  const isPortTaken = error.code === 'EADDRINUSE' || error.code === 'EACCES';
  console.error(
    isPortTaken
      ? `Port ${error.port} is in use or not allowed: stop what listens there, or choose another with --port NUMBER.`
      : error.message,
  );
  // Sets the code without ending the process at once, so that pending output is still written.
  process.exitCode = 1;
});

async function main(): Promise<void> {
  const settings = readSettings(process.argv.slice(2));
  const {serverUrl} = settings;
  const url = serverUrl ? await standBefore(serverUrl, settings) : await practise(settings);
  console.log(`\n${settings.page ? 'Open' : 'The server is at'} ${url}`);
}

async function standBefore(serverUrl: string, {port, page}: Settings): Promise<string> {
  const {url} = await startProxy({serverUrl, port, page});
  console.log(
    `Requests are passed on to ${serverUrl}. Give the app ${url} as the server, and sign in as you do there.`,
  );
  return url;
}

async function practise({port, page, lively, secureFiles}: Settings): Promise<string> {
  const {url, state} = await startChatServer({port, page, lively, seed: 'organisation'});
  state.isRecording = false;
  state.tokenLifetime = 10 * MINUTE;
  state.config.MobileEnableSecureFilePreview = String(secureFiles);
  // Mails go to the console, which is where a person who signs in by link finds that link.
  state.onMail = ({to, subject, link = ''}) => console.log(`E-mail to ${to}: ${subject} ${link}`);

  console.log(
    `The practice server runs, and forgets everything when it stops. Sign in with the password "${PASSWORD}" as:\n`,
  );
  for (const person of PEOPLE.filter(({is_bot}) => !is_bot)) {
    console.log(
      `  ${person.username.padEnd(8)}${person.first_name} ${person.last_name}, ${person.position}${noteOn(person)}`,
    );
  }
  return url;
}

/**
 * Gives one note at most, and the first match wins: an administrator with a code is listed with
 * the code only.
 */
function noteOn({mfaCode, signsInByLink, roles, locale}: (typeof PEOPLE)[number]): string {
  if (mfaCode) {
    return ` (is asked for a code: ${mfaCode})`;
  }
  if (signsInByLink) {
    return ' (gets a sign-in link, which is printed here)';
  }
  if (locale === 'vi') {
    return ' (has the app in Vietnamese)';
  }
  return roles?.includes('system_admin') ? ' (administrator)' : '';
}
