/*
 * Builds a zip archive in memory with libarchive and returns its bytes, so that a test can choose
 * the names, folders and links inside.
 */
#pragma once
#include <archive.h>
#include <archive_entry.h>

#include <string>
#include <vector>

struct ZipEntry {
  std::string name, content;
  enum Kind { File, Folder, Link } kind = File;  // a link leads to its content
};

// An archive with exactly these entries, however unwise their names are.
inline std::string zipOf(const std::vector<ZipEntry>& entries) {
  // libarchive writes into this buffer and cannot enlarge it, so it has to be big enough
  // beforehand: 64 KiB for headers plus twice the content.
  std::string bytes(1 << 16, '\0');
  for (auto& entry : entries) bytes.resize(bytes.size() + entry.content.size() * 2);
  std::size_t size = 0;
  archive* zip = archive_write_new();
  archive_write_set_format_zip(zip);
  // Keeps libarchive from padding the last block.
  archive_write_set_bytes_in_last_block(zip, 1);
  archive_write_open_memory(zip, bytes.data(), bytes.size(), &size);
  for (auto& [name, content, kind] : entries) {
    archive_entry* entry = archive_entry_new();
    archive_entry_set_pathname(entry, name.c_str());
    archive_entry_set_mode(entry, kind == ZipEntry::File     ? AE_IFREG | 0644
                                  : kind == ZipEntry::Folder ? AE_IFDIR | 0755
                                                             : AE_IFLNK | 0777);
    if (kind == ZipEntry::Link) archive_entry_set_symlink(entry, content.c_str());
    if (kind == ZipEntry::File) archive_entry_set_size(entry, int64_t(content.size()));
    archive_write_header(zip, entry);
    if (kind == ZipEntry::File) archive_write_data(zip, content.data(), content.size());
    archive_entry_free(entry);
  }
  // Closing writes the directory at the end of the zip, so size is complete only after it.
  archive_write_close(zip);
  archive_write_free(zip);
  return bytes.substr(0, size);
}
