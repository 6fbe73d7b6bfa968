"""Makes assets/fonts/emoji.woff2: python3 font.py FONT, where FONT is the Twemoji.woff2 of the package twemoji-colr-font.

That font joins a man, a joiner, a sign and U+FE0F to one emoji. Chromium hands U+FE0F to no font and would draw the man
beside the sign. So each of these joins gets a second form without it. Needs the packages fonttools and brotli.
"""

import sys
from copy import copy
from pathlib import Path

from fontTools.ttLib import TTFont

font = TTFont(sys.argv[1])
selector = font.getBestCmap()[0xFE0F]
for lookup in font['GSUB'].table.LookupList.Lookup:
    for table in lookup.SubTable:
        for joins in table.ligatures.values():
            for join in [join for join in joins if selector in join.Component]:
                shorter = copy(join)
                shorter.Component = [glyph for glyph in join.Component if glyph != selector]
                joins.append(shorter)
            # The first that fits is taken, so the longest come first.
            joins.sort(key=lambda join: -len(join.Component))
font.save(Path(__file__).parents[2] / 'assets/fonts/emoji.woff2')
