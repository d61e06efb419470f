"""
The fonts of all texts: IBM Plex Sans Arabic with the digits of Noto Sans Arabic. Plex draws ٠ so small and so close to
its neighbours that "٢:٠٠" reads "٢:..".

    pip install fonttools brotli && python3 apps/clinic/assets/fonts/makeTextFonts.py
"""

from pathlib import Path

from fontTools.pens.recordingPen import DecomposingRecordingPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont

FOLDER = Path(__file__).parent
PLEX = FOLDER.parents[3] / "node_modules/@expo-google-fonts/ibm-plex-sans-arabic"
# Of Plex: its folder, and the weight of the digits that go with it.
WEIGHTS = {400: ("400Regular", 500), 500: ("500Medium", 500), 600: ("600SemiBold", 600)}
# ٠ to ٩, and what stands between them in amounts.
SIGNS = range(0x0660, 0x066D)

for weight, (style, digits_weight) in WEIGHTS.items():
    text = TTFont(PLEX / style / f"IBMPlexSansArabic_{style}.ttf")
    digits = TTFont(FOLDER / f"NotoSansArabic-Digits-{digits_weight}.ttf")
    drawn = digits.getGlyphSet()
    for sign in SIGNS:
        glyph = f"uni{sign:04X}"
        outline, pen = DecomposingRecordingPen(drawn), TTGlyphPen(None)
        drawn[glyph].draw(outline)
        outline.replay(pen)
        text["glyf"][glyph] = pen.glyph()
        text["hmtx"][glyph] = digits["hmtx"][glyph]
    # The licence keeps the name "Plex" for the original.
    names = {1: "Clinic Text", 2: "Regular", 3: f"ClinicText-{weight}", 4: f"Clinic Text {weight}", 6: f"ClinicText-{weight}"}
    text["name"].names = [name for name in text["name"].names if name.nameID in (0, 13, 14)]
    for name_id, name in names.items():
        text["name"].setName(name, name_id, 3, 1, 0x409)
    text.save(FOLDER / f"ClinicText-{weight}.ttf")

# Browsers get the same fonts packed, without the names of their glyphs.
for file in FOLDER.glob("*.ttf"):
    font = TTFont(file)
    font["post"].formatType = 3
    font.flavor = "woff2"
    font.save(file.with_suffix(".woff2"))
