// Data of print merges from elsewhere: its own texts, tables, and cards of address books.
#include "fuzz/Fuzz.h"
#include "module/merge/DataFiles.h"
#include "module/merge/WCCManager.h"

// Runs each input through the reader of address cards and then through the reader of merge tables,
// and aborts when a loaded table can't be loaded again from the text it is written as.
std::vector<std::string> fuzz::examples() {
  return {"2\r\n\\Name\\\\No=0,1.000000,4.000000,1\\\r\n\\A␛b\\\\\\\r\n",
          "Name,\"Article, long\"\r\nBolt,\"3 \"\"\"\r\n", "Name\tArticle\n7\t\n",
          "BEGIN:VCARD\r\nFN;ENCODING=QUOTED-PRINTABLE:J=C3=B6rg=\n x\r\nN:Love\r\n lace;Ada\r\n"
          "CATEGORIES:a\\,b,c\r\nEND:VCARD\r\n"};
}

void fuzz::read(std::string_view input) {
  for (const merge::AddressCard& card : merge::cardsIn(input)) (void)card.find("FN");
  merge::CMergeData data;
  if (!merge::loadFromText(data, input)) return;
  if (data.records().size() < 1000) (void)data.GenerateNumberedValues();
  merge::CMergeData again;
  // Only loading is checked here, and a table without fields is left out.
  if (!data.fields().empty() && !merge::loadFromText(again, merge::toText(data))) std::abort();
}
