/*
 * Offers ready cZuCCFormat objects, so that whoever shows a raw word picks a constant and need not
 * put together type, decimals and unit spacing. Each object only keeps these settings and hands
 * them to the static InterpretValue when it is asked for a text. As inline variables they exist
 * once in the program, however many files include them. They are const QObjects: they can't be
 * copied, so pass them by reference or pointer, and only their const methods can be called.
 */
#pragma once

#include "ZuCCFormat.h"

/// Formats that are ready to use.
inline const cZuCCFormat NO_UNITS_FORMAT(cZuCCFormat::NO_UNITS);
inline const cZuCCFormat RAW_PLUS_1_FORMAT(cZuCCFormat::RAW_PLUS_1);
inline const cZuCCFormat DONT_INTERPRET_FORMAT(cZuCCFormat::DONT_INTERPRET);
// The type alone doesn't fix the decimals: this format and the next differ in nothing else. A
// format that names no decimals gets NO_DECIMAL_PLACES.
inline const cZuCCFormat GAIN_OFFSET_DB_1DP_FORMAT(cZuCCFormat::GAIN_OFFSET_DB, cZuCCFormat::ONE_DECIMAL_PLACE);
inline const cZuCCFormat GAIN_OFFSET_DB_2DP_FORMAT(cZuCCFormat::GAIN_OFFSET_DB, cZuCCFormat::TWO_DECIMAL_PLACES);
// The caller has to pass the offset as the exponent here. The default of 1.0 in interpretValue
// counts as 1/256 dB, not as none.
inline const cZuCCFormat PADDED_GAIN_OFFSET_DB_FORMAT(cZuCCFormat::PADDED_GAIN_OFFSET_DB);
inline const cZuCCFormat GAIN_OFFSET_DB_FORCE_ZERO_FORMAT(cZuCCFormat::GAIN_OFFSET_DB_FORCE_ZERO,
                                                          cZuCCFormat::ONE_DECIMAL_PLACE);
inline const cZuCCFormat GAIN_OFFSET_DB_NO_UNITS_FORMAT(cZuCCFormat::GAIN_OFFSET_DB_NO_UNITS,
                                                        cZuCCFormat::ONE_DECIMAL_PLACE);
// The last argument leaves out the blank before the unit, for places that are short of room.
inline const cZuCCFormat GAIN_OFFSET_DB_COMPRESSED_FORMAT(cZuCCFormat::GAIN_OFFSET_DB, cZuCCFormat::ONE_DECIMAL_PLACE,
                                                          true);
inline const cZuCCFormat GAIN_OFFSET_DB_SUB_40_FORMAT(cZuCCFormat::GAIN_OFFSET_DB_SUB_40,
                                                      cZuCCFormat::ONE_DECIMAL_PLACE);
inline const cZuCCFormat TIME_SEC_FORMAT(cZuCCFormat::TIME_SEC);
inline const cZuCCFormat TIME_SEC_INVERTED_FORMAT(cZuCCFormat::TIME_SEC_INVERTED);
inline const cZuCCFormat TIME_SEC_DOUBLED_FORMAT(cZuCCFormat::TIME_SEC_DOUBLED);
inline const cZuCCFormat FREQ_HZ_FORMAT(cZuCCFormat::FREQ_HZ);
inline const cZuCCFormat FREQ_HZ_COMPACT_FORMAT(cZuCCFormat::FREQ_HZ_COMPACT, cZuCCFormat::NO_DECIMAL_PLACES, true);
inline const cZuCCFormat DELAY_TIME_SAMPLES_FORMAT(cZuCCFormat::DELAY_TIME_SAMPLES, cZuCCFormat::TWO_DECIMAL_PLACES);
inline const cZuCCFormat TEMP_C_FORMAT(cZuCCFormat::TEMP_C);
inline const cZuCCFormat TEMP_F_FORMAT(cZuCCFormat::TEMP_F);
inline const cZuCCFormat DOUBLED_VALUE_FORMAT(cZuCCFormat::DOUBLED_VALUE);
inline const cZuCCFormat TIME_8_DOT_8_SECONDS_FORMAT(cZuCCFormat::TIME_8_DOT_8_SECONDS, cZuCCFormat::ONE_DECIMAL_PLACE);
// In these four the decimals grow with the divisor, one for 10 up to four for 10000. A whole
// number divided so never needs more: 1234 / 1000 is 1.234.
inline const cZuCCFormat RAW_DIVIDED_10_FORMAT(cZuCCFormat::RAW_DIVIDED_10, cZuCCFormat::ONE_DECIMAL_PLACE);
inline const cZuCCFormat RAW_DIVIDED_100_FORMAT(cZuCCFormat::RAW_DIVIDED_100, cZuCCFormat::TWO_DECIMAL_PLACES);
inline const cZuCCFormat RAW_DIVIDED_1000_FORMAT(cZuCCFormat::RAW_DIVIDED_1000, cZuCCFormat::THREE_DECIMAL_PLACES);
inline const cZuCCFormat RAW_DIVIDED_10000_FORMAT(cZuCCFormat::RAW_DIVIDED_10000, cZuCCFormat::FOUR_DECIMAL_PLACES);
inline const cZuCCFormat RAW_OFFSET_FORMAT(cZuCCFormat::RAW_OFFSET);
inline const cZuCCFormat RAW_OFFSET_DIVIDED_10_FORMAT(cZuCCFormat::RAW_OFFSET_DIVIDED_10,
                                                      cZuCCFormat::ONE_DECIMAL_PLACE);
inline const cZuCCFormat RAW_OFFSET_DIVIDED_100_FORMAT(cZuCCFormat::RAW_OFFSET_DIVIDED_100,
                                                       cZuCCFormat::TWO_DECIMAL_PLACES);
inline const cZuCCFormat RAW_HEX_FORMAT(cZuCCFormat::RAW_HEX);
inline const cZuCCFormat RAW_HEX_SHIFTED_1_FORMAT(cZuCCFormat::RAW_HEX_SHIFTED_1);
inline const cZuCCFormat PERCENTAGE_FORMAT(cZuCCFormat::PERCENTAGE);
