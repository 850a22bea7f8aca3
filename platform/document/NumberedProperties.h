// Numbers of properties that the document itself looks at. They stand in files.
#pragma once

namespace document {

/// The name by which web pages link to an object. No two objects may share one.
constexpr int anchorNameProperty = 16020;
/// A container that has it leaves its contents behind when it is moved or transformed.
constexpr int contentsStayProperty = 16100;

}  // namespace document
