// Draws the app's icons and small pictures into assets/images and public: `npm run pictures` after changing a drawing.
import {writeFileSync} from 'node:fs';

import {chromium} from 'playwright-core';

import {mark, plainMark, providerLogo, rounded, scaled, scaleTile, water} from './drawings';

const FOLDER = 'assets/images';
const TILE_SIZE = 56;
// A launcher cuts an adaptive icon down to its inner two thirds.
const SAFE_ZONE = 2 / 3;
const ROUND_ICON = rounded(water + scaled(mark, 0.9), 50);

const PICTURES: [file: string, size: number, drawing: string][] = [
  ['icon', 256, ROUND_ICON],
  ['logo', 256, water + mark],
  ['app/icon', 1024, water + mark],
  ['app/adaptive_background', 432, water],
  ['app/adaptive_foreground', 432, scaled(mark, SAFE_ZONE)],
  ['app/adaptive_monochrome', 432, scaled(plainMark, SAFE_ZONE)],
  ['app/notice', 96, plainMark],
  ['app/splash', 512, ROUND_ICON],
  ['app/favicon', 96, rounded(water + scaled(mark, 1.2), 22)],
  ['vesk/fish_scales', TILE_SIZE, scaleTile],
  ['vesk/fish_scales@2x', 2 * TILE_SIZE, scaleTile],
  ['vesk/fish_scales@3x', 3 * TILE_SIZE, scaleTile],
  ['Icon_EntraID', 72, providerLogo('microsoft', '#1e90e8')],
  ['Icon_Gitlab', 72, providerLogo('gitlab', '#fc6d26')],
  ['Icon_Google', 72, providerLogo('google', '#4285f4')],
  ['Icon_Openid', 72, providerLogo('openid', '#f78c40')],
];

async function build() {
  writeFileSync(
    'public/splash.svg',
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 100 100">${ROUND_ICON}</svg>\n`,
  );
  const browser = await chromium.launch({executablePath: process.env.CHROMIUM});
  const page = await browser.newPage();
  for (const [file, size, drawing] of PICTURES) {
    await page.setViewportSize({width: size, height: size});
    await page.setContent(`<svg viewBox="0 0 100 100" style="position: fixed; inset: 0">${drawing}</svg>`);
    await page.screenshot({path: `${FOLDER}/${file}.png`, omitBackground: true});
  }
  await browser.close();
}

build().catch((error: unknown) => {
  console.error(error);
  process.exit(1);
});
